import readMetadata from '../metadata/readMetadata.ts';
import type { PayloadHandler } from './types.ts';

/** Reads "$metadata" documents. An XML document of another kind leaves no data. */
const metadataPayload: PayloadHandler = {
  accept: 'application/xml',

  read(response) {
    response.data = readMetadata(response.body);
  },
};
export default metadataPayload;
