import '../library.ts';
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import { Control } from '../../../../ui/core/Control.ts';
import type { RendererInterface } from '../../../../ui/core/rendering/RendererInterface.ts';

const CLASS = 'kawSuiteUiCommonsAccount';
const text = { type: 'string', group: 'Misc', defaultValue: null } as const;
const flag = { type: 'boolean', group: 'Misc', defaultValue: true } as const;

/** What else is known of a posting, such as its date. */
export class TAccountItemProperty extends Control {
  static {
    declareClass(this, 'kaw.suite.ui.commons.taccount.TAccountItemProperty', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: {
          /** Accounts order their items by the properties of one key. */
          key: text,
          value: text,
          label: text,
          displayLabel: flag,
          visible: flag,
        },
      },
      renderer: { apiVersion: 2, render },
    });
  }

  constructor(...args: Arguments<TAccountItemProperty>) {
    super(...args);
  }

  /** It may be the day that gives the posting its place in the account. */
  setValue(value: string | null): this {
    this.setProperty('value', value);
    this.getParent()?.invalidate(this);
    return this;
  }

  _getLabel(): string {
    return this.getValue() || this.getKey() || '';
  }
}
export default TAccountItemProperty;

/** One that is not visible stays, so that it can be shown again. */
function render(rm: RendererInterface, property: TAccountItemProperty): void {
  rm.openStart('div', property)
    .class(`${CLASS}PropertyWrapper`)
    .attr('key', property.getKey() ?? '');
  if (!property.getVisible()) {
    rm.style('display', 'none');
  }
  rm.openEnd();
  if (property.getLabel() && property.getDisplayLabel()) {
    rm.openStart('span').class(`${CLASS}ItemLabel`).openEnd();
    rm.text(`${property.getLabel()}:`).close('span');
  }
  rm.openStart('span').class(`${CLASS}ItemProperty`).openEnd();
  rm.text(property.getValue() ?? '')
    .close('span')
    .close('div');
}
