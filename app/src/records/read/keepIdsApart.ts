type Id = number | string;

/**
 * Gives a new id to a record whose id is already taken, since it couldn't be changed or deleted
 * otherwise. Older versions could give one id to two records, or store a record twice. The new id is a
 * little greater, which is how the archive recognises copies.
 */
export function keepIdsApart<Entry extends { id: Id }>(): (entry: Entry) => Entry {
  const taken = new Set<string>();
  return (entry) => {
    let { id } = entry;
    while (taken.has(String(id))) id = nextId(id);
    taken.add(String(id));
    return id === entry.id ? entry : { ...entry, id };
  };
}

function nextId(id: Id): Id {
  const next = Number(id) + 0.001;
  return next > Number(id) ? next : `${id}-2`;
}
