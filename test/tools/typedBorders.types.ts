/**
 * What the compiler knows of a class from its metadata. Nobody runs this: the type check fails when a
 * line that is marked as an error compiles.
 */
import { expectTypeOf } from 'vitest';
import { Label } from '../../src/kaw/m/Label.ts';
import LabelRenderer from '../../src/kaw/m/LabelRenderer.ts';
import { declareClass } from '../../src/kaw/ui/base/declareClass.ts';
import { Control } from '../../src/kaw/ui/core/Control.ts';
import { Icon } from '../../src/kaw/ui/core/Icon.ts';
import type { ControlEvent } from '../../src/kaw/ui/events/ControlEvent.ts';

export function settings(): void {
  new Label('id', { text: 'a', design: 'Bold', wrapping: '{/wraps}', required: { path: '/must' } });
  // @ts-expect-error: no such setting
  new Label({ txet: 'a' });
  // @ts-expect-error: no value of the enumeration
  new Label({ design: 'Fat' });
  // @ts-expect-error: neither a flag nor a binding
  new Label({ wrapping: 'yes' });
  // @ts-expect-error: no child of that aggregation
  new Label({ customData: [new Icon()] });
}

export function events(label: Label): void {
  label.attachValidateFieldGroup((event) => {
    expectTypeOf(event.getParameter('fieldGroupIds')).toEqualTypeOf<string[]>();
    expectTypeOf(event.getSource()).toEqualTypeOf<Label>();
    // @ts-expect-error: no such parameter
    event.getParameter('ids');
  });
  // @ts-expect-error: not a list of texts
  label.fireValidateFieldGroup({ fieldGroupIds: 1 });
}

export function readByName(label: Label): void {
  expectTypeOf(label.getProperty('wrapping')).toEqualTypeOf<boolean>();
  expectTypeOf(label.getProperty('wraping')).toBeUnknown();
  expectTypeOf(label.getAggregation('customData', [])[0].getKey()).toEqualTypeOf<string | null>();
  expectTypeOf(kaw.ui.requireSync('kaw/m/Label')).toEqualTypeOf<typeof Label>();
  expectTypeOf(kaw.ui.requireSync('kaw/m/Lable')).toBeUnknown();
}

export function relatives(label: Label): void {
  // @ts-expect-error: any element may have the id
  Control.getElementById('id')?.getText();
  // @ts-expect-error: there may be no parent
  label.getParent().invalidate();
  // @ts-expect-error: not every model has data to set
  label.getModel()?.setData({});
  // @ts-expect-error: not every binding is one of a list
  label.getBinding('text')?.getLength();
}

export function metadata(): void {
  // @ts-expect-error: no such block
  Control.extend('test.Wrong', { metadata: { propertys: {} } });
  // @ts-expect-error: no such key
  Control.extend('test.Wrong', { metadata: { properties: { a: { defaultvalue: 1 } } } });
}

export function handlersAndRenderers(): unknown {
  return class Wrong extends Control {
    static {
      // @ts-expect-error: the renderer of another class
      declareClass(this, 'test.Wrong', { renderer: LabelRenderer });
    }

    // @ts-expect-error: no such event
    override ontab(_event: ControlEvent): void {}
  };
}
