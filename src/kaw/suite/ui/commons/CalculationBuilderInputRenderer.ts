/*
 * Writes the HTML of the text field of a calculation builder: a wrapper, the area with its
 * composed nodes, and an empty error area below it. The builder's read-only state decides whether
 * the area can be edited.
 */
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { CalculationBuilderInput } from './CalculationBuilderInput.ts';

/** The control fills the line afterwards, unless its user is composing a word there. */
const CalculationBuilderInputRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, input: CalculationBuilderInput): void {
    const isReadOnly = input._getBuilder()._isReadOnly();
    rm.openStart('div', input).class('kawCalculationBuilderInputWrapper').attr('aria-label', '');
    rm.class(isReadOnly ? 'kawCalculationBuilderInputReadOnly' : '').openEnd();

    rm.openStart('div', input.getId('input')).class('kawCalculationBuilderInput');
    rm.attr('dir', 'ltr').attr('role', 'textbox').attr('aria-label', '');
    rm.attr('aria-describedby', input.getId('error')).attr('spellcheck', 'false');
    if (isReadOnly) {
      // A read-only area has no contenteditable, which would make it focusable, so it needs a
      // tabindex of its own to be reached with the Tab key.
      rm.attr('aria-readonly', 'true').attr('tabindex', '0');
    } else {
      rm.attr('contenteditable', 'true');
    }
    rm.openEnd();
    writeNodes(rm, input._getComposed());
    rm.close('div');

    rm.openStart('div', input.getId('error')).class('kawCalculationBuilderInputErrorArea');
    rm.openEnd().close('div');
    rm.close('div');
  },
};
export default CalculationBuilderInputRenderer;

/** As they are, so that they stay in the document. */
function writeNodes(rm: RendererInterface, nodes: Node[]): void {
  for (const node of nodes) {
    // An element is rebuilt as a span from its class, title and text, so nested markup is reduced
    // to its text.
    if (node instanceof HTMLElement) {
      rm.openStart('span').class(node.className).attr('title', node.title).openEnd();
      rm.text(node.textContent!).close('span');
    } else {
      rm.text(node.textContent!);
    }
  }
}
