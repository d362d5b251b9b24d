/** The root of all types, which stand between a model value and the value of a control. */
import { BaseObject } from '../base/BaseObject.ts';
import { declareClass } from '../base/declareClass.ts';

export class Type extends BaseObject {
  static {
    declareClass(this, 'kaw.ui.model.Type', { metadata: { abstract: true } });
  }

  declare sName: string | undefined;

  getName(): string | undefined {
    return this.sName;
  }

  /** Called when language or formats have changed: drop what depends on them. */
  _handleLocalizationChange?(): void;
  /** A text that shows how an input may look. */
  getPlaceholderText?(): string;
}
export default Type;
