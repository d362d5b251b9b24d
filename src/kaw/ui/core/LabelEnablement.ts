/**
 * Keeps the links between labels and the controls that they name: which labels a control has,
 * whether it or one of them asks for an entry, and to which element a label's "for" leads.
 */
import { ManagedObjectWatcher } from '../base/ManagedObjectWatcher.ts';
import type { Control } from './Control.ts';
import { Element as ControlElement } from './Element.ts';
import type { RendererInterface } from './rendering/RendererInterface.ts';

/** What labels have after `enrich`. */
export interface LabelLinks {
  /** The control that is labelled while `labelFor` is empty. */
  setAlternativeLabelFor(target: ControlElement | string | null | undefined): this;
  /** Whether the label says so itself or its control does. */
  isRequired(): boolean;
  /** With true, somebody else renders the label again when its control becomes required. */
  disableRequiredChangeCheck(disable: boolean): void;
  attachRequiredChange(control: ControlElement): void;
  detachRequiredChange(control: ControlElement): void;
}

interface LinkedLabel extends Control, LabelLinks {
  getLabelFor(): string | null;
  /** The control for which the label is entered, and the inner one of a composite. */
  __sLabeledControl: string | undefined;
  _sLabeledInnerControl: string | undefined;
  _sAlternativeId: string | undefined;
  /** Its control, or the element in there that takes the label, has yet to come. */
  _bAwaitsRendering: boolean | undefined;
  _oRequiredWatcher: ManagedObjectWatcher | undefined;
  _bRequiredChangeCheckDisabled: boolean | undefined;
}

/** What a label names. */
interface LabelTarget {
  /** Empty when it names nothing. */
  controlId: string;
  /** Owner of the labelled element, when that is another control inside the named one. */
  innerControlId?: string;
  /** The labelled element has yet to be written, or nobody has created the control. */
  isAwaited?: boolean;
}

/** Ids of the labels by the id of what they label, in the order in which they were linked. */
const labelIds = new Map<string, readonly string[]>();
const NO_LABELS: readonly string[] = [];

const LabelEnablement = {
  /**
   * Has the links follow a label, or all labels of a class whose prototype is given. They need the
   * interface "kaw.ui.core.Label" and an association `labelFor` to one control.
   */
  enrich(label: object | null | undefined): void {
    checkLabel(label);
    const { setAssociation, destroy } = label;

    Object.assign(label, labelLinks, {
      setAssociation(
        this: LinkedLabel,
        name: string,
        ...args: [target: ControlElement | string | null, suppressInvalidate?: boolean]
      ) {
        setAssociation.call(this, name, ...args);
        if (name === 'labelFor') {
          follow(this);
        }
        return this;
      },

      destroy(this: LinkedLabel, suppressInvalidate?: boolean | 'KeepDom') {
        link(this, { controlId: '' });
        destroy.call(this, suppressInvalidate);
      },
    });
  },

  /** For the renderer of a label, while its start tag is open. */
  writeLabelForAttribute(
    rm: Pick<RendererInterface, 'attr'>,
    givenLabel: object | null | undefined,
  ): void {
    if (!givenLabel) {
      return;
    }
    const label = givenLabel as LinkedLabel;
    const { controlId, innerControlId, isAwaited } = findTarget(label);
    label._bAwaitsRendering = isAwaited;

    const control = ControlElement.getElementById<Control>(controlId);
    if (control) {
      // it may be younger than its label
      label.attachRequiredChange(control);
    }
    const labelled = innerControlId
      ? ControlElement.getElementById<Control>(innerControlId)
      : control;
    const elementId = !isAwaited && isLabelable(labelled) && labelled?.getIdForLabel?.();
    if (elementId) {
      rm.attr('for', elementId);
    }
  },

  /** The control is in the document now. Labels that are there already may have waited for it. */
  _onControlRendered(control: Control): void {
    for (const id of labelIds.get(control.getId()) ?? []) {
      const label: LinkedLabel | undefined = ControlElement.getElementById(id);
      if (label?._bAwaitsRendering) {
        follow(label);
        if (!label._bAwaitsRendering) {
          renderAgain(label);
        }
      }
    }
  },

  /** Ids of the labels of a control. Don't change the list. */
  getReferencingLabels(control: { getId(): string } | null | undefined): readonly string[] {
    return labelIds.get(control?.getId() ?? '') ?? NO_LABELS;
  },

  /** Whether the user has to fill in the control, by its own word or by that of a label. */
  isRequired(control: ControlElement | null | undefined): boolean {
    return (
      asksForEntry(control) ||
      LabelEnablement.getReferencingLabels(control).some((id) =>
        asksForEntry(ControlElement.getElementById(id)),
      )
    );
  },

  /** All texts that label the control, the one of its help first. */
  // biome-ignore lint/suspicious/noExplicitAny: asked for members that only some controls have
  _getLabelTexts(control: any): string[] {
    const state: { label?: string; labelledby?: string } = {};
    const help = control.getFieldHelpInfo?.();
    if (help?.label) {
      state.label = help.label;
    }

    const hasAssociation = control.getMetadata().getAssociation('ariaLabelledBy');
    const ids = new Set([
      ...LabelEnablement.getReferencingLabels(control),
      ...(hasAssociation ? control.getAriaLabelledBy() : []),
    ]);
    if (ids.size) {
      state.labelledby = [...ids].join(' ');
    }
    control.getParent()?.enhanceAccessibilityState?.(control, state);

    const labelTexts = (state.labelledby ?? '').split(' ').map(getText);
    return [state.label, ...labelTexts].filter((text) => !!text) as string[];
  },
};

const labelLinks: LabelLinks & ThisType<LinkedLabel> = {
  setAlternativeLabelFor(target) {
    this._sAlternativeId = typeof target === 'string' ? target : target?.getId();
    follow(this);
    return this;
  },

  isRequired() {
    return (
      asksForEntry(this) || asksForEntry(ControlElement.getElementById(this.__sLabeledControl))
    );
  },

  disableRequiredChangeCheck(disable) {
    this._bRequiredChangeCheckDisabled = disable;
  },

  attachRequiredChange(control) {
    this._oRequiredWatcher ??= new ManagedObjectWatcher(({ type }) => {
      if (type === 'destroy') {
        // another control may take its place, with the same id
        this._bAwaitsRendering = true;
      } else if (!this._bRequiredChangeCheckDisabled) {
        this.invalidate();
      }
    });
    this._oRequiredWatcher.unobserve(control);
    this._oRequiredWatcher.observe(control, { properties: ['required'], destroy: true });
  },

  detachRequiredChange(control) {
    this._oRequiredWatcher?.unobserve(control);
  },
};

// biome-ignore lint/suspicious/noExplicitAny: asked for members that only some controls have
function checkLabel(label: any): asserts label is LinkedLabel {
  if (!label) {
    throw new Error('kaw.ui.core.LabelEnablement cannot enrich null');
  }
  const metadata = label.getMetadata();
  if (!metadata.isInstanceOf('kaw.ui.core.Label')) {
    throw new Error(
      'kaw.ui.core.LabelEnablement only supports Controls with interface kaw.ui.core.Label',
    );
  }
  const labelFor = metadata.getAssociation('labelFor');
  if (!labelFor || labelFor.multiple) {
    throw new Error(
      "kaw.ui.core.LabelEnablement only supports Controls with a to-1 association 'labelFor'",
    );
  }
}

/**
 * Links the label to what it names now. Does nothing when that is still the same; a label without a
 * target is rendered in any case.
 */
function follow(label: LinkedLabel): void {
  const target = findTarget(label);
  label._bAwaitsRendering = target.isAwaited;

  const isSame =
    target.controlId === label.__sLabeledControl &&
    target.innerControlId === label._sLabeledInnerControl;
  if (!isSame) {
    label.invalidate();
    link(label, target);
  }
}

function findTarget(label: LinkedLabel): LabelTarget {
  const controlId = label.getLabelFor() || label._sAlternativeId || '';
  const control = ControlElement.getElementById<Control>(controlId);
  if (!control) {
    return { controlId, isAwaited: true };
  }
  const elementId = control.getIdForLabel?.();
  if (!elementId || elementId === controlId) {
    return { controlId };
  }

  const element = document.getElementById(elementId);
  if (!element) {
    return { controlId, isAwaited: true };
  }
  const ownerId = ControlElement.closestTo(element)?.getId();
  return ownerId === controlId ? { controlId } : { controlId, innerControlId: ownerId };
}

/** Takes the label from the controls that it no longer names, and gives it to the new ones. */
function link(label: LinkedLabel, { controlId, innerControlId }: LabelTarget): void {
  const { __sLabeledControl: formerId, _sLabeledInnerControl: formerInnerId } = label;
  const formerIds = [formerId, formerInnerId].filter((id) => !!id) as string[];
  const ids = [controlId, innerControlId].filter((id) => !!id) as string[];
  label.__sLabeledControl = controlId || undefined;
  label._sLabeledInnerControl = innerControlId;

  const labelId = label.getId();
  const otherLabels = (id: string) => (labelIds.get(id) ?? []).filter((other) => other !== labelId);
  for (const id of formerIds.filter((former) => !ids.includes(former))) {
    setLabelIds(id, otherLabels(id));
  }
  for (const id of ids.filter((current) => !formerIds.includes(current))) {
    setLabelIds(id, [...otherLabels(id), labelId]);
  }

  if (formerId !== label.__sLabeledControl) {
    const former = ControlElement.getElementById(formerId);
    const control = ControlElement.getElementById<Control>(controlId);
    if (former) {
      label.detachRequiredChange(former);
    }
    if (control) {
      label.attachRequiredChange(control);
    }
  }
}

/** What a control says of itself names its labels, so it is rendered again. */
function setLabelIds(id: string, ids: string[]): void {
  if (ids.length) {
    labelIds.set(id, ids);
  } else {
    labelIds.delete(id);
  }
  renderAgain(ControlElement.getElementById(id));
}

/** Controls that were never rendered don't disturb those around them. */
function renderAgain(element: ControlElement | undefined): void {
  if (element && (element.getDomRef() || !element.isA('kaw.ui.core.Control'))) {
    element.invalidate();
  }
}

/** Some controls have no element that can take a label. */
// biome-ignore lint/suspicious/noExplicitAny: asked for members that only some controls have
function isLabelable(control: any): boolean {
  return !!control && (!control.isA('kaw.ui.core.ILabelable') || control.hasLabelableHTMLElement());
}

function asksForEntry(
  control: (ControlElement & { getRequired?(): boolean }) | null | undefined,
): boolean {
  return !!control?.getRequired?.();
}

function getText(id: string): string | null | undefined {
  const element = ControlElement.getElementById<ControlElement & { getText?(): string }>(id);
  return element?.getText?.() || element?.getDomRef()?.textContent;
}

export default LabelEnablement;
