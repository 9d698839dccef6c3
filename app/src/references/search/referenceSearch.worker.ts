import { createReferenceSearchIndex } from '../../records/reference/createReferenceSearchIndex';
// Sets the addresses that belong to Tavrin, so that the index leaves them out.
import '../../services/settings';
import { answerReferenceSearch } from './answerReferenceSearch';

const index = createReferenceSearchIndex();

self.onmessage = ({ data }) => self.postMessage(answerReferenceSearch(index, data));
