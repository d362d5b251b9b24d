/**
 * Whether what the user does to the copies of a template would be kept in them alone, since nothing binds it:
 * a tick, a text, an open panel. Such a copy can't move on to another entry, which would seem ticked then.
 */
import type { AggregationBindingInfo } from '../../base/bindingRecords.ts';
import type { ManagedObject } from '../../base/ManagedObject.ts';

/** The properties that users change, each with the event by which a control tells of it. */
const INPUTS: readonly (readonly [property: string, event: string])[] = [
  ['dateValue', 'change'],
  ['expanded', 'expand'],
  ['pressed', 'press'],
  ['selected', 'select'],
  ['selectedIndex', 'select'],
  ['selectedKey', 'change'],
  ['selectedKey', 'selectionChange'],
  ['selectionState', 'select'],
  ['state', 'change'],
  ['value', 'change'],
  ['value', 'liveChange'],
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
    !isFixedPanel(template);
  return (
    isOwn || Object.keys(metadata.getAllAggregations()).some((name) => hasInputs(template, name))
  );
}

/** Most panels only frame what is in them. */
function isFixedPanel(template: ManagedObject): boolean {
  const isSetting = 'expandable' in template.getMetadata().getAllSettings();
  return isSetting && !template.isBound('expandable') && !template.getProperty('expandable');
}

function hasInputs(parent: ManagedObject, aggregationName: string): boolean {
  const children =
    parent.getBindingInfo(aggregationName)?.template ?? parent.getAggregation(aggregationName);
  // a tooltip may be a text
  return [children ?? []].flat().some((child) => typeof child === 'object' && hasInput(child));
}
