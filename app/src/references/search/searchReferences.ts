import {
  createReferenceSearchClient,
  type ReferenceSearchClient,
} from './createReferenceSearchClient';

let client: ReferenceSearchClient | undefined;

/** Searches cards and tasks. All screens of a page share one index. */
export const searchReferences: ReferenceSearchClient['search'] = (...search) => {
  client ??= createReferenceSearchClient(startWorker);
  return client.search(...search);
};

function startWorker(): Worker {
  return new Worker(new URL('./referenceSearch.worker.ts', import.meta.url), { type: 'module' });
}
