/*
 * Draws a select as a root element around an unseen focus element, an input for forms and a
 * visible label. A select with only an icon then gets that icon, others an arrow and, if the width
 * calls for it, an unseen copy of the list. The focus element carries role, state and text for
 * assistive technology, so label, arrow and copy are hidden from it. Whether a value state is
 * shown is decided in showsState alone for root, label and message, which keeps the three in step.
 */
import IconPool from '../ui/core/IconPool.ts';
import Renderer from '../ui/core/Renderer.ts';
import type { AccessibilityValues } from '../ui/core/rendering/accessibilityState.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { Select } from './Select.ts';
import SelectListRenderer from './SelectListRenderer.ts';
import iconOf from './select/iconOf.ts';
import deviceKind from './shared/deviceKind.ts';
import getText from './shared/getText.ts';
import writeDirection from './shared/writeDirection.ts';
import writeTooltip from './shared/writeTooltip.ts';

const CSS_CLASS = 'kawMSlt';
const UNSEEN = 'kawUiPseudoInvisibleText';

const SelectRenderer = {
  apiVersion: 2,
  CSS_CLASS,

  render(rm: RendererInterface, select: Select): void {
    rm.openStart('div', select);
    // Called while the root tag is still open, so an override can add classes to it.
    this.addClass(rm, select);
    writeRootAttributes(rm, select);
    rm.openEnd();

    renderFocusElement(rm, select);
    renderHiddenInput(rm, select);
    renderLabel(rm, select);
    if (select._isIconOnly()) {
      const title = this.getTooltip(select) || null;
      rm.icon(select.getIcon(), `${CSS_CLASS}Icon`, { id: select.getId('icon'), title });
    } else {
      renderArrow(rm, select);
      renderShadowList(rm, select);
    }
    // The focus element names this id in describedby under the same condition, so the reference
    // has a target whenever it is written. Being aria-hidden doesn't stop an element from serving
    // as a description.
    if (showsState(select)) {
      rm.openStart('div', `${select.getValueStateMessageId()}-sr`).class(UNSEEN);
      rm.attr('aria-hidden', true).openEnd().text(select._getValueStateText()).close('div');
    }
    rm.close('div');
  },

  /** For the renderers of subclasses. */
  addClass(_rm: RendererInterface, _select: Select): void {},

  getAriaRole(select: Select): string {
    return select._isIconOnly() ? 'button' : 'combobox';
  },

  /** A lone icon falls back to its own text. */
  getTooltip(select: Select): string {
    // The select's own tooltip wins, then the icon's text from the pool, and an empty string if
    // neither exists.
    const icon = select._isIconOnly() && select.getIcon();
    return select.getTooltip_AsString() || (icon && IconPool.getIconInfo(icon)?.text) || '';
  },
};

export default SelectRenderer;

/**
 * A value state other than None stays unshown as long as the select can't be changed.
 */
function showsState(select: Select): boolean {
  return select._isChangeable() && select.getValueState() !== 'None';
}

/** Writes the classes whose suffix is a text. */
function writeClasses(rm: RendererInterface, suffixes: (string | false)[]): void {
  for (const suffix of suffixes) {
    rm.class(suffix ? CSS_CLASS + suffix : '');
  }
}

function writeRootAttributes(rm: RendererInterface, select: Select): void {
  const width = select.getWidth() ?? '';
  const adjusts = select.getAutoAdjustWidth();
  rm.class(CSS_CLASS);
  // Disabled outranks Readonly: a select that is neither enabled nor editable gets the first
  // alone. A width of 50% or auto brings MinWidth, 200px doesn't unless the select adjusts its
  // width. With the state Error shown, both State and Error are added.
  writeClasses(rm, [
    select.getType(),
    select.getEnabled() ? !select.getEditable() && 'Readonly' : 'Disabled',
    !select._isIconOnly() && (adjusts || width === 'auto' || width.includes('%')) && 'MinWidth',
    adjusts && 'AutoAdjustedWidth',
    select.getIcon() && 'WithIcon',
    select._isChangeable() && deviceKind.isDesktop() && 'Hoverable',
    'WithArrow',
    ...(showsState(select) ? ['State', select.getValueState()] : []),
  ]);
  // A select that adjusts to its content drops its width, but max-width still limits it.
  rm.style('width', adjusts ? null : width).style('max-width', select.getMaxWidth());
  // The root can take focus by script or click, but the stop for the Tab key is the focus element
  // inside it, with tabindex 0.
  if (select.getEnabled()) {
    rm.attr('tabindex', -1);
  }
}

function renderFocusElement(rm: RendererInterface, select: Select): void {
  const tooltip = SelectRenderer.getTooltip(select);
  rm.openStart('div', select.getId('hiddenSelect'));
  rm.accessibilityState(select, getAccessibilityState(select));
  rm.class(UNSEEN).class(`${CSS_CLASS}HiddenSelect`);
  if (select.getEnabled()) {
    rm.attr('tabindex', 0);
  }
  if (tooltip) {
    rm.attr('title', tooltip);
    // Without a field there is no text in this element, so the tooltip has to serve as its name.
    if (select._isIconOnly()) {
      rm.attr('aria-label', tooltip);
    }
  }
  rm.openEnd();
  if (!select._isIconOnly()) {
    rm.text(select.getSelectedItem()?.getText() ?? '');
  }
  rm.close('div');
}

function getAccessibilityState(select: Select): AccessibilityValues {
  const item = select.getSelectedItem();
  const isOpen = select.isOpen();
  const isField = !select._isIconOnly();
  // the labels are there anyway; an icon stands in for a missing text
  const iconLabel =
    !item?.getText() && iconOf(item)
      ? { value: select.getId('labelIcon'), append: true }
      : undefined;
  // Some entries depend on the list being open. When closed, expanded is false, and controls and
  // activedescendant are null. When open, activedescendant is still null until the selected item
  // has a DOM element, as the id would otherwise point nowhere. A disabled field reports readonly
  // as false, even if it isn't editable either.
  return {
    role: SelectRenderer.getAriaRole(select),
    roledescription: isField ? getText('SELECT_ROLE_DESCRIPTION') : null,
    readonly: isField ? select.getEnabled() && !select.getEditable() : null,
    expanded: isOpen,
    controls: isOpen ? select.getList().getId() : null,
    invalid: showsState(select) && select.getValueState() === 'Error' ? true : null,
    labelledby: isField ? iconLabel : null,
    describedby: showsState(select) ? `${select.getValueStateMessageId()}-sr` : null,
    activedescendant: isOpen && item?.getDomRef() ? item.getId() : null,
    haspopup: select.getEditable() ? 'listbox' : null,
  };
}

/**
 * Carries the selected key under the select's name when a form is submitted. Browsers leave out a
 * disabled input but send a readonly one, so a select that is merely not editable still delivers
 * its key.
 */
function renderHiddenInput(rm: RendererInterface, select: Select): void {
  rm.voidStart('input', select.getId('hiddenInput')).class(UNSEEN);
  rm.attr('name', select.getName()).attr('value', select.getSelectedKey());
  rm.attr('aria-readonly', true).attr('tabindex', -1).attr('aria-hidden', true);
  if (!select.getEnabled()) {
    rm.attr('disabled', 'disabled');
  } else if (!select.getEditable()) {
    rm.attr('readonly', 'readonly');
  }
  rm.voidEnd();
}

function renderLabel(rm: RendererInterface, select: Select): void {
  rm.openStart('span', select.getId('label')).attr('aria-hidden', true).class(`${CSS_CLASS}Label`);
  writeTooltip(rm, select);
  writeClasses(rm, showsState(select) ? ['LabelState', `Label${select.getValueState()}`] : []);
  // For a lone icon the label stays in the DOM, but unseen and without content.
  rm.class(select._isIconOnly() ? UNSEEN : '');
  writeDirection(rm, select.getTextDirection());
  rm.style('text-align', Renderer.getTextAlign(select.getTextAlign(), select.getTextDirection()));
  rm.openEnd();
  if (!select._isIconOnly()) {
    rm.renderControl(select.getAggregation('_valueIcon'));
    rm.openStart('span', select.getId('labelText')).class('kawMSelectListItemText').openEnd();
    rm.text(select.getSelectedItem()?.getText() ?? '').close('span');
  }
  rm.close('span');
}

function renderArrow(rm: RendererInterface, select: Select): void {
  rm.openStart('span', select.getId('arrow')).attr('aria-hidden', true);
  writeClasses(rm, ['Arrow', select.getValueState() !== 'None' && 'ArrowState']);
  writeTooltip(rm, select);
  rm.openEnd().close('span');
}

/** An unseen copy of the list makes a select without a width as wide as its longest item. */
function renderShadowList(rm: RendererInterface, select: Select): void {
  // Only the exact width auto needs the copy. With 100%, 200px or an adjusting width nothing is
  // written.
  if (select.getAutoAdjustWidth() || select.getWidth() !== 'auto') {
    return;
  }
  const items = select.getSelectableItems();
  const selected = select.getSelectedItem();
  SelectListRenderer.writeOpenListTag(rm, select.getList(), { elementData: false });
  items.forEach((item, index) => {
    const state = { selected: item === selected, setsize: items.length, posinset: index + 1 };
    // These are the same items the real list shows, so elementData must be false, or their ids
    // would occur twice while that list is open. Positions start at 1: the first of three items
    // gets posinset 1 and setsize 3.
    SelectListRenderer.renderItem(rm, item, { ...state, elementData: false });
  });
  SelectListRenderer.writeCloseListTag(rm);
}
