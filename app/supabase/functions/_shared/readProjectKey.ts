type Environment = { get(name: string): string | undefined };

/** Newer projects name their keys in a list. The names of older ones are to be retired. */
export function readProjectKey(env: Environment, list: string, older: string): string {
  const { default: key } = JSON.parse(env.get(list) || '{}');
  return key ?? env.get(older) ?? '';
}
