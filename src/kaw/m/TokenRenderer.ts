/*
 * Writes a token as an option: a root element with state classes and accessibility values, then
 * the text, then the delete icon. Root attributes and inner text are separate methods called
 * through `this`, so an object that spreads this renderer can replace either one.
 */
import { InvisibleText } from '../ui/core/InvisibleText.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import writeTextDirection from './shared/writeTextDirection.ts';
import type { Token } from './Token.ts';

const TokenRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, token: Token): void {
    // A deletable token is described by two hidden texts, any other by the label alone.
    const keys = ['TOKEN_ARIA_LABEL', ...(token._isDeletable() ? ['TOKEN_ARIA_DELETABLE'] : [])];
    const descriptions = keys.map((key) => InvisibleText.getStaticId('kaw.m', key));

    rm.openStart('div', token).class('kawMToken');
    this._setAttributes(rm, token);
    rm.class(token.getSelected() ? 'kawMTokenSelected' : '');
    rm.class(token.getEditable() ? '' : 'kawMTokenReadOnly');
    rm.class(token.getTruncated() ? 'kawMTokenTruncated' : '');
    if (token._getTooltip()) {
      rm.attr('title', token._getTooltip());
    }
    // Positions and set sizes count from 1, so 0 and an unset value both become null.
    rm.accessibilityState(token, {
      role: 'option',
      readonly: null,
      selected: token.getSelected(),
      posinset: token.getPosinset() || null,
      setsize: token.getSetsize() || null,
      describedby: { value: descriptions.join(' '), append: true },
    });
    rm.openEnd();

    this._renderInnerControl(rm, token);
    if (token.getEditable()) {
      // The token makes a missing icon in `onBeforeRendering`, so one exists by now.
      rm.renderControl(token.getDeleteIcon());
    }
    rm.close('div');
  },

  _setAttributes(rm: RendererInterface, _token: Token): void {
    // Focusable by script, but not a stop for the Tab key.
    rm.attr('tabindex', -1);
  },

  _renderInnerControl(rm: RendererInterface, token: Token): void {
    rm.openStart('span').class('kawMTokenText');
    writeTextDirection(rm, token.getTextDirection());
    rm.openEnd().text(token.getText()).close('span');
  },
};

export default TokenRenderer;
