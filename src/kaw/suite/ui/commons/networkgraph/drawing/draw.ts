/** Lets one drawing serve both a render manager and callers who want its markup. */
import MarkupWriter from '../../../../../ui/core/rendering/MarkupWriter.ts';
import { RendererInterface } from '../../../../../ui/core/rendering/RendererInterface.ts';
import { RenderingPass } from '../../../../../ui/core/rendering/RenderingPass.ts';

/** Attributes without a value are left out. */
export type Attributes = Record<string, string | number | null | undefined>;

export interface ElementOptions {
  attributes?: Attributes | undefined;
  /** The content. */
  text?: string | null | undefined;
  /** With false, the caller closes the element. */
  close?: boolean | undefined;
}

/** Collects what a renderer writes as text. A live control can't stand there. */
class Markup extends RendererInterface {
  constructor() {
    const pass = new RenderingPass();
    super(pass, new MarkupWriter(pass));
  }

  override renderControl(): this {
    return this;
  }

  override cleanupControlWithoutRendering(): void {}

  override toString(): string {
    return this._pass.buffer.join('');
  }
}

const VOID_TAGS = new Set(['img', 'br', 'input', 'area', 'hr', 'col', 'link']);

const draw = {
  /** Runs the drawing on the render manager; without one, answers its markup. */
  on(rm: RendererInterface | null | undefined, drawing: (rm: RendererInterface) => void): string {
    const output = rm ?? new Markup();
    drawing(output);
    return rm ? '' : String(output);
  },

  /** Classes come as one text, and the style as its declarations. */
  element(rm: RendererInterface, tag: string, options: ElementOptions = {}): void {
    const { attributes = {}, text, close = true } = options;
    const isVoid = VOID_TAGS.has(tag);

    rm[isVoid ? 'voidStart' : 'openStart'](tag);
    for (const [name, value] of Object.entries(attributes)) {
      if (name === 'class') {
        for (const word of String(value ?? '').split(/\s+/)) {
          rm.class(word);
        }
      } else if (value !== undefined && value !== null && value !== '') {
        rm.attr(name, value);
      }
    }
    if (isVoid) {
      rm.voidEnd(true);
      return;
    }
    rm.openEnd(true);
    if (text) {
      rm.text(text);
    }
    if (close) {
      rm.close(tag);
    }
  },

  /** The declarations of a style attribute. Empty values are left out. */
  styleText(styles: Attributes | null | undefined): string {
    return Object.entries(styles ?? {})
      .filter(([, value]) => value !== undefined && value !== null && value !== '')
      .map(([name, value]) => `${name}:${value};`)
      .join('');
  },
};

export default draw;
