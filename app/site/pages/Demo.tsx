/** Something to try, in the part of a module's story that it belongs to. */
export function Demo(_place: { slug: string; part: string }) {
  return null;
}
