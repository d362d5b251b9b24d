/** Draws an action as a custom element, in place of the renderer's own button. */
import type { Action } from 'adaptivecards';
import AdaptiveCards from '../../../thirdparty/adaptivecards.ts';

const DESIGNS = new Map([
  ['positive', 'Positive'],
  ['destructive', 'Negative'],
]);

// biome-ignore-start lint/complexity/useLiteralKeys: this becomes a method of the action, whose protected members it uses
function ActionRender(this: Action): void {
  const button = document.createElement('zt5-button');
  const design = DESIGNS.get(this.style);
  const layoutClass = fill(button, this);

  this['_renderedElement'] = button;
  // the renderer writes all classes anew whenever the state of the action changes
  this['updateCssClasses'] = () => {
    AdaptiveCards.Action.prototype['updateCssClasses'].call(this);
    button.classList.add(layoutClass);
  };
  this['updateCssClasses']();
  this.setupElementForAccessibility(button);
  button.type = 'button';
  Object.assign(button.style, { display: 'flex', alignItems: 'center', justifyContent: 'center' });
  if (design) {
    button.setAttribute('design', design);
  }

  button.addEventListener('click', (event) => {
    if (this.isEffectivelyEnabled()) {
      event.preventDefault();
      event.stopPropagation();
      this.execute();
    }
  });
}
// biome-ignore-end lint/complexity/useLiteralKeys: see above

export default ActionRender;

/** Puts in the icon and the title, and answers the class that says how they stand. */
function fill(button: HTMLElement, { title, iconUrl, hostConfig }: Action): string {
  const { iconPlacement, allowTitleToWrap, iconSize } = hostConfig.actions;
  const isIconAbove = iconPlacement === AdaptiveCards.ActionIconPlacement.AboveTitle;
  const text = button.appendChild(document.createElement('div'));

  text.textContent = title ?? '';
  Object.assign(text.style, { overflow: 'hidden', textOverflow: 'ellipsis' });
  if (!isIconAbove && !allowTitleToWrap) {
    text.style.whiteSpace = 'nowrap';
  }
  if (!iconUrl) {
    return 'noIcon';
  }

  const icon = Object.assign(document.createElement('img'), { src: iconUrl });
  Object.assign(icon.style, { width: `${iconSize}px`, height: `${iconSize}px`, flex: '0 0 auto' });
  if (title) {
    icon.style[isIconAbove ? 'marginBottom' : 'marginRight'] = '4px';
  }
  if (isIconAbove) {
    button.style.flexDirection = 'column';
  }
  button.prepend(icon);
  return isIconAbove ? 'iconAbove' : 'iconLeft';
}
