/**
 * The accessibility attributes of an element: what its class and its labels say, overridden by what
 * its renderer gives, with the last word for its parent.
 */

import { BaseObject } from '../../base/BaseObject.ts';
import accessorsOf from '../../base/metadata/accessorsOf.ts';
import type { Control } from '../Control.ts';
import ControlBehavior from '../ControlBehavior.ts';
import type { Element as ControlElement } from '../Element.ts';
import type { ElementMetadata } from '../ElementMetadata.ts';
import LabelEnablement from '../LabelEnablement.ts';
import type { RendererOutput } from './MarkupWriter.ts';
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

/** What a class has of all that says something here. */
interface Sources {
  properties: { getter: string; when: boolean; state: string }[];
  describedBy: string | undefined;
  labelledBy: string | undefined;
}

/** By class, since each element that is rendered asks. */
const sourcesOf = new WeakMap<ElementMetadata, Sources>();

/** Writes them into the open start tag. Values may stand alone: then no element counts. */
function accessibilityState(
  output: Pick<RendererOutput, 'attr'>,
  elementOrValues: ControlElement | AccessibilityValues | null | undefined,
  givenValues?: AccessibilityValues | null,
): void {
  if (!ControlBehavior.isAccessibilityEnabled()) {
    return;
  }

  const element = BaseObject.isObjectA(elementOrValues, 'kaw.ui.core.Element')
    ? (elementOrValues as ControlElement)
    : null;
  const values = givenValues ?? (element ? null : (elementOrValues as AccessibilityValues | null));
  const state: State = element ? deriveState(element) : {};
  applyValues(state, values ?? {});
  if (element && askParent(element, state)) {
    output.attr(RenderState.MARKER, '');
  }
  for (const name in state) {
    const value = state[name];
    if (value !== null && value !== undefined && value !== '') {
      output.attr(name === 'role' ? name : `aria-${name}`, value);
    }
  }
}

function deriveState(element: ControlElement): State {
  const state: State = {};
  const accessors = accessorsOf(element);
  const { properties, describedBy, labelledBy } = getSources(element.getMetadata());

  for (const { getter, when, state: name } of properties) {
    if (accessors[getter]() === when) {
      state[name] = 'true';
    }
  }
  if (LabelEnablement.isRequired(element)) {
    state.required = 'true';
  }

  const describing: string[] = describedBy ? accessors[describedBy]() : [];
  if (describing.length > 0) {
    state.describedby = describing.join(' ');
  }
  if (labelledBy) {
    const labelling: string[] = accessors[labelledBy]();
    const fromLabels = LabelEnablement.getReferencingLabels(element);
    const ids = [...fromLabels.filter((id) => !labelling.includes(id)), ...labelling];
    if (ids.length > 0) {
      state.labelledby = ids.join(' ');
    }
  }
  return state;
}

function getSources(metadata: ElementMetadata): Sources {
  let sources = sourcesOf.get(metadata);
  if (!sources) {
    const listGetter = (name: string) => {
      const info = metadata.getAssociation(name);
      return info?.multiple ? info._sGetter : undefined;
    };
    const properties = propertyStates.flatMap(({ property, ...rest }) => {
      const getter = metadata.getProperty(property)?._sGetter;
      return getter ? [{ getter, ...rest }] : [];
    });
    sources = {
      properties,
      describedBy: listGetter('ariaDescribedBy'),
      labelledBy: listGetter('ariaLabelledBy'),
    };
    sourcesOf.set(metadata, sources);
  }
  return sources;
}

function applyValues(state: State, values: AccessibilityValues): void {
  for (const name in values) {
    const given = values[name];
    if (isValue(given)) {
      state[name] = given;
    } else if (given && isValue(given.value)) {
      // a renderer can add to the lists of ids
      const isList = name === 'describedby' || name === 'labelledby';
      const derived = given.append && isList && state[name];
      state[name] = derived ? `${derived} ${given.value ?? ''}`.trimEnd() : given.value;
    }
  }
}

function isValue(value: unknown): value is Value {
  const type = typeof value;
  return value === null || type === 'number' || type === 'string' || type === 'boolean';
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
