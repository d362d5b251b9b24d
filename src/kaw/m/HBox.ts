/*
 * Registers a subclass of FlexBox under its own name, with no members added; FlexBoxRenderer
 * writes it, and the constructor only passes its arguments on.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { FlexBox } from './FlexBox.ts';
import FlexBoxRenderer from './FlexBoxRenderer.ts';

/** Lays out its items in a row. */
export class HBox extends FlexBox {
  static {
    declareClass(this, 'kaw.m.HBox', { metadata: { library: 'kaw.m' }, renderer: FlexBoxRenderer });
  }

  constructor(...args: Arguments<HBox>) {
    super(...args);
  }
}

export default HBox;
