import Manager from '../style/Manager.ts';
import Sheet from '../style/Sheet.ts';

/** The styles of one chart: those that its modules declare, and what style texts have set over them. */
export class ChartStyles {
  private readonly _scope: string;
  private readonly _sheets: Sheet[] = [];
  readonly manager = new Manager(this._sheets);

  /** The rules hold within elements of the class. */
  constructor(scope: string) {
    this._scope = scope;
  }

  /** Modules that are made later get the styles too. */
  add(text: string): void {
    const sheet = new Sheet(text, this._scope);

    this.manager.applyCSS(sheet);
    this._sheets.push(sheet);
  }

  /** What has been set, with the defaults where they are asked for. */
  text(withDefaults?: boolean): string {
    return this.manager.getCurrentCSS(withDefaults);
  }

  /** The style as the last of the elements has it that the selector names. */
  valueOf(selector: string, style: string): string | undefined {
    return this.manager.getCSS(new Sheet(`${selector}{}`, this._scope, true), style);
  }

  /** All texts as they were given. */
  source(): string {
    return this._sheets.map(({ source }) => source).join('');
  }

  destroy(): void {
    for (const sheet of this._sheets.splice(0)) {
      sheet.destroy();
    }
  }
}

export default ChartStyles;
