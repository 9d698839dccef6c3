type Environment = { get(name: string): string | undefined };

/**
 * Reads one of the project's keys. Newer projects have a list of them, and older ones a variable
 * for each.
 */
export function readProjectKey(env: Environment, list: string, older: string): string {
  const { default: key } = JSON.parse(env.get(list) || '{}');
  return key ?? env.get(older) ?? '';
}
