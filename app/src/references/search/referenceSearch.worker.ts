import { createReferenceSearchIndex } from '../../records/reference/createReferenceSearchIndex';
// Tells the index which addresses are our own, so that no search finds them.
import '../../services/settings';
import { answerReferenceSearch } from './answerReferenceSearch';

const index = createReferenceSearchIndex();

self.onmessage = ({ data }) => self.postMessage(answerReferenceSearch(index, data));
