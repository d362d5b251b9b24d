/*
 * Writes a text as one `span`, with classes for wrapping, length, width and whitespace. A limit of
 * two or more lines puts a second, clamped `span` inside. On either path `renderText` ends the
 * work, choosing between the text and the indicator for an empty one.
 */
import Renderer from '../ui/core/Renderer.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import HyphenationSupport from './HyphenationSupport.ts';
import library from './library.ts';
import renderEmptyIndicator from './shared/renderEmptyIndicator.ts';
import writeTextDirection from './shared/writeTextDirection.ts';
import writeTooltip from './shared/writeTooltip.ts';
import type { Text } from './Text.ts';

const { EmptyIndicatorMode, WrappingType } = library;

/** A text of so many characters fills its lines, so that on paper nothing can stand beside it. */
const LONG = 300;

const TextRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, text: Text): void {
    const value = text.getText(true);
    // A limit of one line counts as not wrapping. While wrapping is on, `maxLines` 1 gives the
    // no-wrap class and no clamp, 3 gives the clamp, and 0 wraps without limit.
    const isWrapping = text.getWrapping() && text.getMaxLines() !== 1;

    rm.openStart('span', text).class('kawMText').class('kawUiSelectable');
    if (text.hasMaxLines()) {
      rm.class('kawMTextMaxLineWrapper');
    }
    if (!isWrapping) {
      // Takes precedence over word breaking, which matters only for a text that wraps.
      rm.class('kawMTextNoWrap');
    } else if (text.getWrappingType() !== WrappingType.Hyphenated && /^\S+$/.test(value)) {
      // For a value that is one run without whitespace, which offers no blank to wrap at. "Hello
      // world" does not match, and neither does an empty value, as the pattern needs at least one
      // character.
      rm.class('kawMTextBreakWord');
    }
    // Counted after line breaks are normalized, so a carriage return with its newline counts once.
    // 300 characters are not yet long; 301 are.
    if (value.length > LONG) {
      rm.class('kawMTextLong');
    }
    if (text.getWidth()) {
      rm.style('width', text.getWidth());
    } else {
      rm.class('kawMTextMaxWidth');
    }

    const direction = text.getTextDirection();
    writeTextDirection(rm, direction);
    writeTooltip(rm, text);
    if (text.getTextAlign()) {
      rm.style('text-align', Renderer.getTextAlign(text.getTextAlign(), direction));
    }
    if (text.getRenderWhitespace()) {
      rm.class(text.getWrapping() ? 'kawMTextRenderWhitespaceWrap' : 'kawMTextRenderWhitespace');
    }
    HyphenationSupport.writeHyphenationClass(rm, text);
    rm.accessibilityState(text).openEnd();

    if (text.hasMaxLines()) {
      TextRenderer.renderMaxLines(rm, text);
    } else {
      TextRenderer.renderText(rm, text);
    }
    rm.close('span');
  },

  renderMaxLines(rm: RendererInterface, text: Text): void {
    rm.openStart('span', `${text.getId()}-inner`)
      .class('kawMTextMaxLine')
      .class('kawMTextLineClamp')
      .style('-webkit-line-clamp', text.getMaxLines())
      .openEnd();
    TextRenderer.renderText(rm, text);
    rm.close('span');
  },

  renderText(rm: RendererInterface, text: Text): void {
    // Any mode but `Off` gets here, and only for an empty string: a text of blanks is written as
    // text.
    if (text.getEmptyIndicatorMode() !== EmptyIndicatorMode.Off && !text.getText()) {
      TextRenderer.renderEmptyIndicator(rm, text);
    } else {
      // The key has to match the one that `Text.getTextsToBeHyphenated` returns.
      rm.text(HyphenationSupport.getTextForRender(text, 'main'));
    }
  },

  renderEmptyIndicator,
};

export default TextRenderer;
