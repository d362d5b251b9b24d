import encodeXML from '../../../base/security/encodeXML.ts';
import type { RenderingPass } from './RenderingPass.ts';

/** Where the calls of a renderer go: into markup, or straight into the document (`Patcher`). */
export interface RendererOutput {
  openStart(tagName: string, id?: string): unknown;
  voidStart(tagName: string, id?: string): unknown;
  attr(name: string, value: unknown): unknown;
  class(name: string): unknown;
  style(name: string, value: string | number): unknown;
  openEnd(): unknown;
  voidEnd(): unknown;
  text(text: string): unknown;
  unsafeHtml(markup: string): unknown;
  close(tagName: string): unknown;
  /** What an attribute of the open element was before this pass. */
  getOldAttribute?(name: string): string | undefined;
}

/** Appends the calls of a renderer to the markup of a pass. */
export class MarkupWriter implements RendererOutput {
  _pass: RenderingPass;

  constructor(pass: RenderingPass) {
    this._pass = pass;
  }

  openStart(tagName: string, id?: string): void {
    this.unsafeHtml(`<${tagName}`);
    if (id) {
      this.attr('id', id);
    }
  }

  voidStart(tagName: string, id?: string): void {
    this.openStart(tagName, id);
  }

  attr(name: string, value: unknown): void {
    if (name === 'style') {
      this._pass.getStyleRecord().aStyle = [String(value)];
    } else {
      this.writeAttribute(name, value);
    }
  }

  class(name: string): void {
    (this._pass.getStyleRecord().aClasses ??= []).push(name);
  }

  style(name: string, value: string | number): void {
    (this._pass.getStyleRecord().aStyle ??= []).push(`${name}: ${value};`);
  }

  openEnd(): void {
    this.writeClasses();
    this.writeStyles();
    this.unsafeHtml('>');
  }

  voidEnd(): void {
    this.writeClasses();
    this.writeStyles();
    // This closes shapes inside a picture too.
    this.unsafeHtml('/>');
  }

  close(tagName: string): void {
    this.unsafeHtml(`</${tagName}>`);
  }

  text(text: string): void {
    this.unsafeHtml(encodeXML(String(text)));
  }

  unsafeHtml(markup: string): void {
    if (markup) {
      this._pass.buffer.push(markup);
    }
  }

  writeAttribute(name: string, value: unknown): void {
    this.unsafeHtml(` ${name}="${encodeXML(String(value))}"`);
  }

  /** Writes the collected classes, followed by those given here, as the class attribute. */
  writeClasses(furtherClasses: string[] = []): void {
    const record = this._pass.getStyleRecord();
    const classes = [...(record.aClasses ?? []), ...furtherClasses];
    if (classes.length > 0) {
      this.writeAttribute('class', classes.join(' '));
    }
    record.aClasses = undefined;
  }

  writeStyles(): void {
    const record = this._pass.getStyleRecord();
    if (record.aStyle?.length) {
      this.writeAttribute('style', record.aStyle.join(' '));
    }
    record.aStyle = undefined;
  }
}

export default MarkupWriter;
