import { createReferenceSearchClient } from './createReferenceSearchClient';

type Client = ReturnType<typeof createReferenceSearchClient>;

let client: Client | undefined;

/** All screens of a page share one index. */
export const searchReferences: Client['search'] = (...search) => {
  client ??= createReferenceSearchClient(startWorker);
  return client.search(...search);
};

function startWorker(): Worker {
  return new Worker(new URL('./referenceSearch.worker.ts', import.meta.url), { type: 'module' });
}
