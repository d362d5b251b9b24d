/** What stands above a form or one of its sections: a text, a title or a toolbar. */
import type { Control } from '../../core/Control.ts';
import type { RendererInterface } from '../../core/rendering/RendererInterface.ts';

type Header = (Control & { getTitleId?(): string | null }) | string | null | undefined;

const formHeader = {
  /** A toolbar without a title is the label itself. */
  getTitleId(header: Header, ownerId: string): string | undefined {
    if (typeof header === 'string') {
      return header ? `${ownerId}--title` : undefined;
    }
    return header?.getTitleId?.() || header?.getId();
  },

  render(rm: RendererInterface, header: Header, ownerId: string, level: number): void {
    if (typeof header !== 'string') {
      rm.renderControl(header);
    } else if (header) {
      rm.openStart('div', `${ownerId}--title`).class('kawUiFormTitle');
      rm.accessibilityState({ role: 'heading', level }).openEnd().text(header).close('div');
    }
  },
};

export default formHeader;
