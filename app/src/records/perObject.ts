/**
 * Calls `read` only once for each record or list, and remembers the result. This is possible because
 * stored records are replaced and never changed in place.
 */
export function perObject<Source extends object, Result extends object | string>(
  read: (source: Source) => Result,
): (source: Source) => Result {
  const results = new WeakMap<Source, Result>();
  return (source) => {
    const known = results.get(source);
    if (known) return known;
    const result = read(source);
    results.set(source, result);
    return result;
  };
}
