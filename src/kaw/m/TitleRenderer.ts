/*
 * Writes a title as an outer heading element around a span that holds either the content control
 * or the text. Level and tooltip come from the associated title if it counts, while style,
 * wrapping, width and alignment are always the title's own.
 */
import Renderer from '../ui/core/Renderer.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import HyphenationSupport from './HyphenationSupport.ts';
import writeTextDirection from './shared/writeTextDirection.ts';
import writeTooltip from './shared/writeTooltip.ts';
import type { Title } from './Title.ts';

const TitleRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, title: Title): void {
    const source = title._getTitle() ?? title;
    const content = title.getContent();
    const direction = title.getTextDirection();
    const level = source.getLevel() || 'Auto';
    // A level such as "H2" becomes the tag `h2`. Auto becomes a `div`, which is no heading by
    // itself and therefore gets its role and level as attributes below.
    const tagName = level === 'Auto' ? 'div' : level.toLowerCase();

    rm.openStart(tagName, title).class('kawMTitle').class(`kawMTitleStyle${title.getTitleStyle()}`);
    rm.class(title.getWrapping() ? 'kawMTitleWrap' : 'kawMTitleNoWrap').class('kawUiSelectable');
    rm.class(title.getWidth() ? '' : 'kawMTitleMaxWidth').style('width', title.getWidth());
    rm.style('text-align', Renderer.getTextAlign(title.getTextAlign(), direction));
    writeTooltip(rm, source);
    if (level === 'Auto') {
      rm.accessibilityState({ role: 'heading', level: title._getAriaLevel() });
    }
    // Hyphenation concerns only the title's own text; a content control renders itself.
    if (!content) {
      HyphenationSupport.writeHyphenationClass(rm, title);
    }
    rm.openEnd();

    rm.openStart('span', title.getId('inner'));
    writeTextDirection(rm, direction);
    rm.openEnd();
    if (content) {
      rm.renderControl(content);
    } else {
      rm.text(HyphenationSupport.getTextForRender(title, 'main'));
    }
    rm.close('span').close(tagName);
  },
};

export default TitleRenderer;
