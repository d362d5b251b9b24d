import { declareClass } from '../../../../base/declareClass.ts';
import { ClientListBinding } from '../../../ClientListBinding.ts';

/** Binds a list of the metadata: the children of an element, or behind "@" its annotations. */
export class MetaListBinding extends ClientListBinding {
  static {
    declareClass(this, 'kaw.ui.model.odata.v4.metaModel.MetaListBinding');
  }

  /** Facts of an element, whose names begin with "$", are none of its children. */
  override _readEntries(): Record<string, unknown> | unknown[] {
    const entries = super._readEntries();
    return Array.isArray(entries) || this.sPath.endsWith('@')
      ? entries
      : Object.fromEntries(Object.entries(entries).filter(([name]) => !/^[$@]/.test(name)));
  }

  override _getEntryPath(key: string): string {
    const path = this.getResolvedPath()!;
    return path.endsWith('@') ? path.slice(0, -1) + key : super._getEntryPath(key);
  }
}
export default MetaListBinding;
