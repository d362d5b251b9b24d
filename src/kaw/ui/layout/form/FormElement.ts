/*
 * Lets a row's label speak for all of its fields. setLabel settles which control is the label, a
 * given one or one made for a text, and replaces three of its methods with answers computed from
 * the row. The function that undoes this is kept and has to run before the next label is adapted.
 * A watcher on the fields invalidates the row when a property that can alter those answers
 * changes.
 */
import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import { ManagedObjectWatcher } from '../../base/ManagedObjectWatcher.ts';
import type { Control } from '../../core/Control.ts';
import { Element } from '../../core/Element.ts';
import type { LabelLinks } from '../../core/LabelEnablement.ts';
import '../library.ts';
import nameByLabel from './nameByLabel.ts';

/** What the row answers in place of its label, as far as the label can be asked. */
interface LabelLook {
  isRequired(): boolean;
  isDisplayOnly(): boolean;
  isWrapping(): boolean;
}

/**
 * Partial, because a control of any kind can be the label; calls to these methods therefore have
 * to be optional.
 */
export type FormLabel = Control & Partial<LabelLinks & LabelLook>;

type Field = Control & { getRequired?(): boolean; getEditable?(): boolean };

/** A row of a form: a label and its fields. The label is marked as required when one of them is. */
export class FormElement extends Element {
  static {
    declareClass(this, 'kaw.ui.layout.form.FormElement', {
      metadata: {
        library: 'kaw.ui.layout',
        properties: { visible: { type: 'boolean', defaultValue: true } },
        defaultAggregation: 'fields',
        aggregations: {
          label: { type: 'kaw.ui.core.Control', altTypes: ['string'], multiple: false },
          fields: { type: 'kaw.ui.core.Control', multiple: true, singularName: 'field' },
          /** Made for a label that is a text. */
          _label: { type: 'kaw.m.Label', multiple: false, visibility: 'hidden' },
        },
      },
    });
  }

  constructor(...args: Arguments<FormElement>) {
    super(...args);
  }

  declare _fieldWatcher: ManagedObjectWatcher;
  /**
   * Gives the current label its own methods back; undefined while the row has no label control.
   */
  declare _releaseLabel: (() => void) | undefined;

  override init(): void {
    this._fieldWatcher = new ManagedObjectWatcher(() => this.invalidate());
  }

  override exit(): void {
    this._fieldWatcher.disconnect();
  }

  setLabel(label: Control | string | null | undefined): this {
    // Must come before the new label is adapted. When one text follows another, the same internal
    // control is reused, and _adapt would otherwise take its own replacements for the control's
    // original methods.
    this._releaseLabel?.();
    this.setAggregation('label', label);
    if (typeof label === 'string') {
      this._setInternalLabel(label);
    } else {
      this.destroyAggregation('_label');
    }
    const control = this.getLabelControl();
    this._releaseLabel = control ? this._adapt(control) : undefined;
    this._connectLabel();
    return this;
  }

  getLabelControl(): FormLabel | null {
    const label = this.getLabel();
    return typeof label === 'string' ? this.getAggregation('_label') : label;
  }

  enhanceAccessibilityState(field: Element, state: { labelledby?: unknown }): void {
    nameByLabel(this.getLabelControl(), field, state);
  }

  /** Follows the fields that the element has now. */
  _connectLabel(): void {
    // Without fields this passes undefined, so the label no longer points to a field of an earlier
    // call.
    this.getLabelControl()?.setAlternativeLabelFor?.(this.getFields()[0]);
    this._fieldWatcher.disconnect();
    for (const field of this.getFields()) {
      // Fields may be controls of any kind, so a name is observed only where the field's class
      // declares such a property.
      const properties = ['required', 'editable', 'visible'].filter((name) =>
        field.getMetadata().getProperty(name),
      );
      this._fieldWatcher.observe(field, { properties });
    }
  }

  _setInternalLabel(text: string): void {
    if (!this.getAggregation('_label')) {
      // The class is fetched when a text first needs it, so this module has no import of it. Later
      // texts only change the control made here.
      const Label = kaw.ui.requireSync('kaw/m/Label');
      this.setAggregation('_label', new Label(this.getId('label'), { wrapping: true }));
    }
    this.getAggregation('_label')?.setText(text);
  }

  /** Has the label answer for the whole row, and gives the function that undoes this. */
  _adapt(label: FormLabel): () => void {
    // A field without getEditable counts as editable; only an explicit false makes it
    // display-only.
    const isEditable = (field: Field) => field.getEditable?.() !== false;
    const needsEntry = (field: Field) => !!field.getRequired?.() && isEditable(field);
    // Taken off the label unbound, so the one that is used below needs call(label).
    const { isRequired, isDisplayOnly, isWrapping } = label;
    const look: LabelLook = {
      // The fields are read at each call, so ones added later count too. The label's own required
      // setting also counts. A required field that is not editable doesn't.
      isRequired: () => [label, ...this.getFields()].some(needsEntry),
      // With one editable field of two the row is not display-only; with none of two it is. A row
      // without fields leaves the decision to the label's own method.
      isDisplayOnly: () =>
        !!isDisplayOnly?.call(label) ||
        (this.getFields().length > 0 && !this.getFields().some(isEditable)),
      isWrapping: () => true,
    };
    Object.assign(label, look).disableRequiredChangeCheck?.(true);

    return () => {
      // The label may have been destroyed before the row lets go of it; then nothing is restored.
      if (!label.isDestroyed()) {
        const own = { isRequired, isDisplayOnly, isWrapping };
        Object.assign(label, own).disableRequiredChangeCheck?.(false);
        label.setAlternativeLabelFor?.(null);
      }
    };
  }
}
export default FormElement;
