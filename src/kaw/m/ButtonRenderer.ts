/*
 * Writes a button element with an inner span that holds the arrow, the icon and the text, followed
 * by a hidden span for the tooltip. The control supplies the effective icon, text and tooltip, and
 * creates its icon controls when they are about to be drawn. Steps are called through "this", so a
 * renderer built from this object can replace one and keep the rest. Attributes and classes have
 * to be written before openEnd closes the tag they belong to.
 */
import AccessKeysEnablement from '../ui/core/AccessKeysEnablement.ts';
import IconPool from '../ui/core/IconPool.ts';
import type { TextDirection } from '../ui/core/library.ts';
import type { AccessibilityValues } from '../ui/core/rendering/accessibilityState.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import HintRegistry from '../ui/core/shortcut/HintRegistry.ts';
import type { Button } from './Button.ts';
import buttonAccessibility from './button/buttonAccessibility.ts';
import type { ButtonType } from './library.ts';
import writeDirection from './shared/writeDirection.ts';

const INVERTED: ButtonType[] = ['Accept', 'Reject', 'Emphasized', 'Attention'];

/** Renderers of other buttons are made from this one, and replace its steps or fill its two hooks. */
const ButtonRenderer = {
  apiVersion: 2,
  ...buttonAccessibility,

  render(rm: RendererInterface, button: Button): void {
    const tooltip = button._getTooltip();
    const hasIcon = !!button._getAppliedIcon();
    const direction = button.getTextDirection();

    rm.openStart('button', button);
    writeRootAttributes(rm, button, tooltip);
    // The hook receives this same object and can change it in place before it is written; its
    // return value is not used.
    const values = this.generateAccProps(button);
    this.renderAccessibilityAttributes(rm, button, values);
    rm.accessibilityState(button, values).openEnd();

    rm.openStart('span', button.getId('inner'));
    writeInnerAttributes(rm, button);
    this.renderButtonAttributes(rm, button);
    rm.openEnd();
    // The arrow comes before everything else, whatever iconFirst says.
    if (isBackButton(button)) {
      this.writeInternalIconPoolHtml(rm, button, IconPool.getIconURI('nav-back'));
    }
    // The order in the DOM is the order on screen, so the icon is written either before or after
    // the text. For a Back button without its own icon hasIcon is still true, but writeImgHtml
    // then draws nothing.
    if (hasIcon && button.getIconFirst()) {
      this.writeImgHtml(rm, button);
    }
    if (button._getText()) {
      this.writeButtonText(rm, button, direction, direction === 'Inherit');
    }
    if (hasIcon && !button.getIconFirst()) {
      this.writeImgHtml(rm, button);
    }
    rm.close('span');

    if (tooltip) {
      rm.openStart('span', button.getId('tooltip')).class('kawUiInvisibleText').openEnd();
      rm.text(tooltip).close('span');
    }
    rm.close('button');
  },

  /** Hook: the values are about to be written. */
  renderAccessibilityAttributes(
    _rm: RendererInterface,
    _button: Button,
    _values: AccessibilityValues,
  ): void {},

  /** Hook: the start tag of the inner element is open. */
  renderButtonAttributes(_rm: RendererInterface, _button: Button): void {},

  // Writes the full text even where _getText differs; render uses that method only to decide
  // whether a text is shown.
  writeButtonText(
    rm: RendererInterface,
    button: Button,
    direction: TextDirection,
    inherits: boolean,
  ): void {
    rm.openStart('span', button.getId('content')).class('kawMBtnContent');
    writeDirection(rm, direction);
    if (button.getProperty('highlightAccKeysRef')) {
      rm.class(AccessKeysEnablement.CSS_CLASS);
    }
    rm.openEnd();
    // Without a set direction, bdi lets the browser find the direction from the text itself and
    // keeps it from affecting what is around it.
    if (inherits) {
      rm.openStart('bdi', button.getId('BDI-content'))
        .openEnd()
        .text(button.getText())
        .close('bdi');
    } else {
      rm.text(button.getText());
    }
    rm.close('span');
  },

  writeImgHtml(rm: RendererInterface, button: Button): void {
    // the arrow of a back button is its internal icon
    if (button.getIcon() || !isBackButton(button)) {
      const icon = button._getAppliedIcon();
      rm.renderControl(
        button._getImage(
          button.getId('img'),
          icon,
          button.getActiveIcon(),
          button.getIconDensityAware(),
        ),
      );
    }
  },

  writeInternalIconPoolHtml(rm: RendererInterface, button: Button, uri: string): void {
    rm.renderControl(button._getInternalIconBtn(button.getId('iconBtn'), uri));
  },
};

function writeRootAttributes(rm: RendererInterface, button: Button, tooltip: string): void {
  const isStyled = !button._isUnstyled();
  const accessKey = button.getProperty('accesskey');

  rm.class('kawMBtnBase').class(isStyled ? 'kawMBtn' : '');
  if (accessKey) {
    rm.attr('data-zt5-accesskey', accessKey);
  }
  // A disabled button never gets the inverted class, whatever its type.
  if (!button.getEnabled()) {
    rm.attr('disabled', 'disabled').class(isStyled ? 'kawMBtnDisabled' : '');
  } else if (INVERTED.includes(button.getType())) {
    rm.class('kawMBtnInverted');
  }
  // A button registered for hints gets no title, but its tooltip text is still written in the
  // hidden span.
  if (tooltip && !HintRegistry.isDOMIDRegistered(button.getId())) {
    rm.attr('title', tooltip);
  }
  if (button.getWidth()) {
    rm.style('width', button.getWidth());
    // Set only along with a width, so that a small or relative one cannot squeeze the button: at
    // least 4rem for icon and text together, 2.25rem otherwise.
    rm.style('min-width', button._getAppliedIcon() && button._getText() ? '4rem' : '2.25rem');
  }
  writeTabIndex(rm, button);
}

function writeInnerAttributes(rm: RendererInterface, button: Button): void {
  const isStyled = !button._isUnstyled();
  rm.class(isStyled ? 'kawMBtnInner' : '');
  rm.class(button._isHoverable() ? 'kawMBtnHoverable' : '');
  rm.class(button.getEnabled() ? 'kawMFocusable' : '');
  // An unstyled button skips all of these, including the class for its type.
  if (isStyled) {
    rm.class(button._getText() ? 'kawMBtnText' : '');
    rm.class(isBackButton(button) ? 'kawMBtnBack' : '');
    if (button._getAppliedIcon()) {
      rm.class(button.getIconFirst() ? 'kawMBtnIconFirst' : 'kawMBtnIconLast');
    }
    rm.class(`kawMBtn${button.getType()}`);
  }
  writeTabIndex(rm, button);
}

/**
 * Called for both the root and the inner element. Without the flag no tabindex is written, and the
 * button keeps its natural place in the tab order.
 */
function writeTabIndex(rm: RendererInterface, button: Button): void {
  if (button._bExcludeFromTabChain) {
    rm.attr('tabindex', -1);
  }
}

function isBackButton(button: Button): boolean {
  return button.getType() === 'Back' || button.getType() === 'Up';
}

export default ButtonRenderer;
