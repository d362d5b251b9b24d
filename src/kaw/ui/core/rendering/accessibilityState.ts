/**
 * The accessibility attributes of an element: what its class and its labels say, overridden by what
 * its renderer gives, with the last word for its parent.
 */

import { BaseObject } from '../../base/BaseObject.ts';
import accessorsOf from '../../base/metadata/accessorsOf.ts';
import type { Control } from '../Control.ts';
import ControlBehavior from '../ControlBehavior.ts';
import type { Element as ControlElement } from '../Element.ts';
import LabelEnablement from '../LabelEnablement.ts';
import RenderState from './RenderState.ts';

type Value = string | number | boolean | null;

/** "role" and states without "aria-". With `append`, ids follow those that are found anyway. */
export type AccessibilityValues = Record<
  string,
  Value | undefined | { value?: Value; append?: boolean }
>;

type State = Record<string, Value | undefined>;

/** States that follow from a property. */
const propertyStates = [
  { property: 'editable', when: false, state: 'readonly' },
  // The getter of `enabled` also answers for disabled ancestors.
  { property: 'enabled', when: false, state: 'disabled' },
  { property: 'visible', when: false, state: 'hidden' },
  { property: 'selected', when: true, state: 'selected' },
  { property: 'checked', when: true, state: 'checked' },
];

/** States to which a renderer can add ids. */
const idLists = ['describedby', 'labelledby'];

/** Values may stand alone: then no element counts. */
function accessibilityState(
  elementOrValues: ControlElement | AccessibilityValues | null | undefined,
  givenValues?: AccessibilityValues | null,
): [name: string, value: Value][] {
  if (!ControlBehavior.isAccessibilityEnabled()) {
    return [];
  }

  const element = BaseObject.isObjectA(elementOrValues, 'kaw.ui.core.Element')
    ? (elementOrValues as ControlElement)
    : null;
  const values = givenValues ?? (element ? null : (elementOrValues as AccessibilityValues | null));
  const state: State = element ? deriveState(element) : {};
  applyValues(state, values ?? {});
  const dependsOnParent = !!element && askParent(element, state);

  const attributes: [string, Value][] = dependsOnParent ? [[RenderState.MARKER, '']] : [];
  for (const [name, value] of Object.entries(state)) {
    if (value !== null && value !== undefined && value !== '') {
      attributes.push([name === 'role' ? name : `aria-${name}`, value]);
    }
  }
  return attributes;
}

function deriveState(element: ControlElement): State {
  const state: State = {};
  const metadata = element.getMetadata();

  for (const { property, when, state: name } of propertyStates) {
    const info = metadata.getProperty(property);
    if (info && accessorsOf(element)[info._sGetter]() === when) {
      state[name] = 'true';
    }
  }
  if (LabelEnablement.isRequired(element)) {
    state.required = 'true';
  }

  const describedBy = getAssociatedIds(element, 'ariaDescribedBy');
  if (describedBy?.length) {
    state.describedby = describedBy.join(' ');
  }
  const labelledBy = getAssociatedIds(element, 'ariaLabelledBy');
  if (labelledBy) {
    const fromLabels = LabelEnablement.getReferencingLabels(element);
    const ids = [...fromLabels.filter((id) => !labelledBy.includes(id)), ...labelledBy];
    if (ids.length > 0) {
      state.labelledby = ids.join(' ');
    }
  }
  return state;
}

function getAssociatedIds(element: ControlElement, name: string): string[] | undefined {
  const info = element.getMetadata().getAssociation(name);
  return info?.multiple ? accessorsOf(element)[info._sGetter]() : undefined;
}

function applyValues(state: State, values: AccessibilityValues): void {
  for (const [name, given] of Object.entries(values)) {
    if (isValue(given)) {
      state[name] = given;
    } else if (given && isValue(given.value)) {
      const derived = given.append && idLists.includes(name) && state[name];
      state[name] = derived ? `${derived} ${given.value ?? ''}`.trimEnd() : given.value;
    }
  }
}

function isValue(value: unknown): value is Value {
  return value === null || ['number', 'string', 'boolean'].includes(typeof value);
}

/** Lets the parent change the state. Answers whether the output then depends on the parent. */
function askParent(element: ControlElement, state: State): boolean {
  // biome-ignore lint/suspicious/noExplicitAny: asked for a member that only some parents have
  const parent = element.getParent() as any;
  if (!parent?.enhanceAccessibilityState) {
    return false;
  }
  const before = { ...state };
  parent.enhanceAccessibilityState(element, state);

  const { canSkipRendering } = state;
  delete state.canSkipRendering;
  if (canSkipRendering !== undefined) {
    return canSkipRendering === false;
  }
  return (
    element.isA('kaw.ui.core.Control') &&
    RenderState.canSkipRendering(element as Control) &&
    !isSame(before, state)
  );
}

function isSame(first: State, second: State): boolean {
  const names = Object.keys(first);
  return (
    names.length === Object.keys(second).length &&
    names.every((name) => first[name] === second[name])
  );
}

export default accessibilityState;
