/**
 * Whether what the user does to the copies of a template would be kept in them alone, since nothing binds it:
 * a tick, a text, an open panel, a closed message. Such a copy can't move on to another entry, which would seem
 * ticked then.
 */
import type { AggregationBindingInfo } from '../../base/bindingRecords.ts';
import type { ManagedObject } from '../../base/ManagedObject.ts';

/** The settings that users change, each with the event by which a control tells of it. */
const INPUTS: readonly (readonly [property: string, event: string])[] = [
  ['dateValue', 'change'],
  ['expanded', 'expand'],
  // the ticks in a list
  ['mode', 'selectionChange'],
  ['pressed', 'press'],
  ['selected', 'select'],
  ['selectedIndex', 'select'],
  ['selectedItem', 'selectionChange'],
  ['selectedKey', 'change'],
  ['selectedKey', 'selectionChange'],
  ['selectionState', 'select'],
  ['state', 'change'],
  ['value', 'change'],
  ['value', 'liveChange'],
  ['visible', 'close'],
];

/** What leaves the user nothing to change: most panels, for instance, only frame what is in them. */
const SWITCHES: readonly (readonly [property: string, ...off: unknown[]])[] = [
  ['expandable', false],
  ['mode', 'None', 'Delete'],
  ['showCloseButton', false],
];

function holdsInput(info: AggregationBindingInfo): boolean {
  info.holdsInput ??= !!info.template && hasInput(info.template);
  return info.holdsInput;
}

export default holdsInput;

function hasInput(template: ManagedObject): boolean {
  const metadata = template.getMetadata();
  const settings = metadata.getAllSettings();
  const inputs = INPUTS.filter(([property, event]) => property in settings && event in settings);
  // a field with a key or a date beside its text needs only one of them bound
  const isOwn =
    inputs.length > 0 &&
    !inputs.some(([property]) => template.isBound(property)) &&
    !isFixed(template);
  return (
    isOwn || Object.keys(metadata.getAllAggregations()).some((name) => hasInputs(template, name))
  );
}

function isFixed(template: ManagedObject): boolean {
  const settings = template.getMetadata().getAllSettings();
  return SWITCHES.some(
    ([name, ...off]) =>
      name in settings && !template.isBound(name) && off.includes(template.getProperty(name)),
  );
}

function hasInputs(parent: ManagedObject, aggregationName: string): boolean {
  const children =
    parent.getBindingInfo(aggregationName)?.template ?? parent.getAggregation(aggregationName);
  // a tooltip may be a text
  return [children ?? []].flat().some((child) => typeof child === 'object' && hasInput(child));
}
