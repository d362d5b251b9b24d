/** The inputs of a filled template, and what the data is to have of the values that they send. */
import type { Constant, Expression } from 'adaptive-expressions';
import isPlainObject from '../../../../../base/util/isPlainObject.ts';
import isNoRecord from '../../../model/isNoRecord.ts';
import type { SentValues } from '../../../model/sentValues.ts';
import AdaptiveExpressions from '../../../thirdparty/adaptive-expressions.ts';
import toDataKind from './toDataKind.ts';

export interface SentChange {
  /** In the data, as "buyer/street". */
  path: string;
  value: unknown;
  /** None where the data has a place for the value. */
  input?: { id: string; shown: string[] };
}

interface FilledInput {
  type?: unknown;
  /** What its template computes, with what has come of that, and with what was saved in place of it. */
  shown: string[];
  /** None where it shows nothing of the data. So its value is news also where nobody has typed it. */
  expression?: Expression;
  /** The part of the data that this reads. */
  scope: unknown;
}

const { ExpressionType } = AdaptiveExpressions;

/** These only write the value of the data, which so has a place for another one. */
const WRITERS = new Set<string>([
  ExpressionType.FormatDateTime,
  ExpressionType.Join,
  ExpressionType.String,
]);

export class FilledInputs {
  private readonly data: unknown;
  private readonly sent: SentValues | undefined;
  private readonly inputs = new Map<string, FilledInput>();

  constructor(data: unknown, sent?: SentValues) {
    this.data = data;
    this.sent = sent;
  }

  /** Where the data still shows what it did when another value was saved, the input gets that one. */
  add(input: Record<string, unknown>, template: unknown, scope: unknown): void {
    const id = String(input.id);
    const shown = [`${template}: ${input.value}`];
    const readsData =
      template instanceof AdaptiveExpressions.Expression && template.references().length > 0;
    const expression = readsData ? template : undefined;
    this.inputs.set(id, { type: input.type, shown, expression, scope });

    const saved = this.sent?.get(id);
    if (saved?.shown.includes(shown[0])) {
      input.value = saved.value;
      shown.push(`${template}: ${saved.value}`);
    }
  }

  /** What the template has for the data of a button, which is sent with the inputs, and gives way to these. */
  addData(data: unknown, scope: unknown): void {
    for (const [name, template] of isPlainObject(data) ? Object.entries(data) : []) {
      if (!this.inputs.has(name)) {
        this.add({ id: name }, template, scope);
      }
    }
  }

  /** By the names of the values that are sent. Of what shows data, that counts which the user has changed. */
  findChanges(values: Record<string, unknown>, isChanged: (id: string) => boolean): SentChange[] {
    const changes: SentChange[] = [];
    for (const [id, value] of Object.entries(values)) {
      const input = this.inputs.get(id);
      if (input && (input.expression ? isChanged(id) : hasValue(input.scope, id))) {
        const change = this.changePlace(id, value, input, changes);
        changes.push(...(change ?? [{ path: '', value, input: { id, shown: input.shown } }]));
      }
    }
    // a new part comes before all that stands in it, also where several inputs bring it
    return changes.sort((one, other) => one.path.length - other.path.length);
  }

  /** Nothing where the input computes what it shows. */
  private changePlace(
    id: string,
    sent: unknown,
    { type, expression, scope }: FilledInput,
    others: SentChange[],
  ): SentChange[] | undefined {
    const writer = expression && WRITERS.has(expression.type) ? expression.type : undefined;
    const steps = expression ? readSteps(writer ? expression.children[0] : expression) : [id];
    const place = this.findPlace(steps, scope);
    const path = place?.join('/') ?? '';
    // another input can have changed the day of the same moment
    const other = others.findLast((one) => place && one.path === path);
    const former = other ? other.value : read(this.data, place);
    const value = place && toDataKind(sent, former, { type, writer });
    if (!place || value === undefined) {
      return undefined;
    }

    const parts = place.slice(1).map((_, index) => place.slice(0, index + 1));
    // another id is that of another tailor, so the former name goes
    const isOther = /^id$/i.test(place.at(-1)!) && String(former ?? '') !== String(sent);
    const isNew = (part: string[]) =>
      (isOther && part === parts.at(-1)) || isNoRecord(read(this.data, part));
    const holders = parts.filter(isNew).map((part) => ({ path: part.join('/'), value: {} }));
    return [...holders, { path, value }];
  }

  private findPlace(steps: string[] | undefined, scope: unknown): string[] | undefined {
    const around = steps && findPart(this.data, steps[0] === '$root' ? this.data : scope);
    return around && [...around, ...steps.filter((step) => !/^\$(root|data)$/.test(step))];
  }
}

export default FilledInputs;

/** ["buyer", "street"] for "buyer.street", and nothing for what computes. */
function readSteps({ type, children }: Expression): string[] | undefined {
  const [name, holder] = children;
  const around = holder ? readSteps(holder) : [];
  const isStep = type === ExpressionType.Accessor;
  return isStep && around ? [...around, String((name as Constant).value)] : undefined;
}

/** Also an empty one, but no part of the record, nor a list of such. */
function hasValue(record: unknown, name: string): boolean {
  const value = read(record, [name]);
  return value !== undefined && [value].flat().every((one) => !isPlainObject(one));
}

function read(data: unknown, steps: string[] = []): unknown {
  return steps.reduce<unknown>((part, name) => Object(part)[name], data);
}

/** Where that part lies in the data, if it does. */
function findPart(data: unknown, part: unknown): string[] | undefined {
  if (typeof data !== 'object' || data === null) {
    return undefined;
  }
  if (data === part) {
    return [];
  }
  for (const [name, member] of Object.entries(data)) {
    const inner = findPart(member, part);
    if (inner) {
      return [name, ...inner];
    }
  }
  return undefined;
}
