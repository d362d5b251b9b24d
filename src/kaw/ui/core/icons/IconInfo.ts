import { Lib } from '../Lib.ts';

/** What is known of an icon. */
export class IconInfo {
  readonly name: string;
  /** The character that shows the icon in its font. */
  readonly content: string;
  readonly fontFamily = 'KAW-icons';
  /** The icon looks the same where the text runs from right to left. */
  readonly suppressMirroring: boolean;
  readonly _textKey: string;

  /** The path is the name, after the name of the collection and a "/" unless that is the standard one. */
  constructor(path: string, content: string, suppressMirroring = false) {
    this.name = path.slice(path.indexOf('/') + 1);
    this.content = content;
    this.suppressMirroring = suppressMirroring;
    this._textKey = `Icon.${path}`;
  }

  /** What the icon shows, in the current language; perhaps empty. */
  get text(): string {
    return Lib.getResourceBundleFor('kaw.ui.core')?.getText(this._textKey, undefined, true) ?? '';
  }
}
export default IconInfo;
