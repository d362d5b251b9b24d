/** What bindings get that ask for something else than data: the metadata, code lists, or the state of a context. */

import { ODataMetaModel } from '../../ODataMetaModel.ts';
import type { Context } from '../Context.ts';
import type { ODataModel } from '../ODataModel.ts';

const CONTEXT_STATES: Record<string, (context: Context) => unknown> = {
  '@$zt5.context.isInactive': (context) => context.isInactive(),
  '@$zt5.context.isTransient': (context) => context.isTransient(),
};

export class MetadataValues {
  private readonly model: ODataModel;

  constructor(model: ODataModel) {
    this.model = model;
  }

  /** Synchronous as all reading: what has not arrived yet is absent until the bindings are updated. */
  read(path: string, fallback: unknown): unknown {
    const { model } = this;
    const term = ODataMetaModel.getCodeListTerm(path);
    if (!model.oMetadata.isLoaded()) {
      return term ? undefined : fallback;
    }
    if (!model.isMetaModelPath(path)) {
      return model.oMetadata._getAnnotation(path);
    }

    const metaModel = model.getMetaModel();
    if (term) {
      const codeList = metaModel.fetchCodeList(term);
      if (codeList.isFulfilled()) {
        return codeList.getResult();
      }
      codeList.caught();
      return undefined;
    }
    if (!model.bMetaModelLoaded) {
      return null;
    }
    const [dataPath, metaPath] = path.split('/##');
    return metaModel.getProperty(metaPath, metaModel.getMetaContext(dataPath));
  }

  readOfContext(name: string, context: Context | undefined): unknown {
    return context && Object.hasOwn(CONTEXT_STATES, name)
      ? CONTEXT_STATES[name](context)
      : undefined;
  }
}
export default MetadataValues;
