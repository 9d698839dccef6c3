type Id = number | string;

/**
 * Two windows have given one id to two records, and others were doubled. The later one gets an id of its
 * own, or nobody could change or delete it: a fraction, by which the archive knows its copies.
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
