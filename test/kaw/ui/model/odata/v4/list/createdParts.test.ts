/** What users do with the parts of a new record while that is being saved. */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { AnswerRecord } from '../../../../../../../platform/Network.ts';
import Log from '../../../../../../../src/kaw/base/Log.ts';
import { Input } from '../../../../../../../src/kaw/m/Input.ts';
import { VBox } from '../../../../../../../src/kaw/m/VBox.ts';
import type { Context } from '../../../../../../../src/kaw/ui/model/odata/v4/Context.ts';
import type { ODataListBinding } from '../../../../../../../src/kaw/ui/model/odata/v4/ODataListBinding.ts';
import { ODataModel } from '../../../../../../../src/kaw/ui/model/odata/v4/ODataModel.ts';
import type { Row } from '../../../../../../support/EntityStore.ts';
import { type } from '../../../../../../support/gestures.ts';
import { HeldNetwork } from '../../../../../../support/HeldNetwork.ts';
import { ODataService, type ServiceRequest } from '../../../../../../support/ODataService.ts';
import { platform } from '../../../../../../support/platform.ts';

const ROOT = 'https://service.example/trips/';

/**
 * With parts given, as in Day, the type gets a containment navigation property named Days.
 * Contained parts have no entity set of their own, so their requests go through the path of their
 * parent. Without parts, the empty string stays in the template and nothing is declared.
 */
const entityType = (name: string, parts = '') => `<EntityType Name="${name}">
  <Key><PropertyRef Name="ID"/></Key>
  <Property Name="ID" Type="Edm.String" Nullable="false"/>
  <Property Name="Text" Type="Edm.String"/>
  ${parts && `<NavigationProperty Name="${parts}s" Type="Collection(example.${parts})" ContainsTarget="true"/>`}
</EntityType>`;

/**
 * The annotations at the end serve the case of a tree below, which refers to them by the qualifier
 * Tree.
 */
const METADATA = `<edmx:Edmx Version="4.0" xmlns:edmx="http://docs.oasis-open.org/odata/ns/edmx">
  <edmx:DataServices><Schema Namespace="example" xmlns="http://docs.oasis-open.org/odata/ns/edm">
    ${entityType('Trip', 'Day')}${entityType('Day', 'Stop')}${entityType('Stop')}
    <EntityContainer Name="Container"><EntitySet Name="Trips" EntityType="example.Trip"/></EntityContainer>
    <Annotations Target="example.Day">
      <Annotation Term="Org.OData.Aggregation.V1.RecursiveHierarchy" Qualifier="Tree"><Record>
        <PropertyValue Property="NodeProperty" PropertyPath="ID"/>
        <PropertyValue Property="ParentNavigationProperty" NavigationPropertyPath="Parent"/>
      </Record></Annotation>
      <Annotation Term="com.kaw.vocabularies.Hierarchy.v1.RecursiveHierarchy" Qualifier="Tree"><Record>
        <PropertyValue Property="DrillState" Path="State"/>
      </Record></Annotation>
    </Annotations>
  </Schema></edmx:DataServices>
</edmx:Edmx>`;

/**
 * The service looks up both functions anew for every request, so a test can replace or remove
 * created between two saves.
 */
interface Answers {
  /** To the request that creates a trip, which the service has saved as it is. */
  created?(trip: Row): AnswerRecord;
  /** Called before anything is answered. */
  onRequest(request: string): void;
}

/** The service keeps trips with their days, and those with their stops. */
function openTrips(answers: Answers, updateGroupId: string) {
  const trips: Row[] = [];
  let lastId = 0;
  // Parts get their keys before the row that holds them. For the trip of two days, Monday's stop
  // gets 1, Monday 2, Tuesday's stop 3, Tuesday 4 and the trip 5.
  const giveKeys = (row: Row): Row => {
    const members = Object.entries(row).map(([name, value]) => [
      name,
      Array.isArray(value) ? value.map(giveKeys) : value,
    ]);
    lastId += 1;
    return { ID: `${lastId}`, ...Object.fromEntries(members) };
  };
  const respond = ({ method, url, body }: ServiceRequest): AnswerRecord => {
    const path = decodeURIComponent(url).split('?')[0]!;
    // Keys are cut out, so a request for the days of trip 5 is reported as GET Trips/Days whatever
    // the key is. The report comes before the data is touched, so a test can act while the request
    // is still unanswered.
    answers.onRequest(`${method} ${path.replace(/\(.*?\)/g, '')}`);
    // A row that is not saved yet has a temporary key on the client. It must not be used in a URL,
    // so such a request is refused.
    if (decodeURIComponent(url).includes('$uid')) {
      return { status: 400, json: { error: { message: `Not a key: ${url}` } } };
    }
    let found: any = { Trips: trips };
    let list: Row[] = [];
    // Walks down the path one segment at a time. For Trips('5')/Days it takes the list of trips,
    // finds trip 5 in it, and ends with its days; list is then the collection that a new row goes
    // to.
    for (const [, name, id] of path.matchAll(/(\w+)(?:\('(\w+)'\))?/g)) {
      // who has been created without parts can get some
      list = found[name!] ??= [];
      found = id ? list.find(({ ID }) => ID === id) : list;
    }
    if (method === 'DELETE') {
      list.splice(list.indexOf(found), 1);
      return { status: 204 };
    }
    if (method === 'POST') {
      const trip = giveKeys(body);
      // The answer is decided before the row is stored, and a row that is refused is not stored at
      // all.
      const answer = answers.created?.(structuredClone(trip)) ?? { status: 201, json: trip };
      list.push(...(answer.status === 201 ? [trip] : []));
      return answer;
    }
    // A collection is wrapped in value. For a single row the body is merged into the stored row,
    // which is how a change is saved; a GET has no body, so the merge changes nothing. Query
    // options are ignored, and whole rows are returned.
    return {
      json:
        method === 'GET' && Array.isArray(found) ? { value: found } : Object.assign(found, body),
    };
  };
  new ODataService(ROOT, respond);
  // The metadata has to be known to the network before the model is created, which may ask for it.
  platform.network.answer(`${ROOT}$metadata`, { body: METADATA });
  const model = new ODataModel({ serviceUrl: ROOT, autoExpandSelect: true, updateGroupId });
  return { model, trips };
}

/** A form for a new trip of two days with a stop each. */
async function createTrip(model: ODataModel, skipsRefresh?: boolean) {
  const stops = new VBox({ items: { path: 'Stops', template: new Input({ value: '{Text}' }) } });
  const day = new VBox({ items: [new Input({ value: '{Text}' }), stops] });
  const days = new VBox({ items: { path: 'Days', template: day } });
  const form = new VBox({ models: model, items: [days] }).placeAt('content');
  const list = model.bindList('/Trips');
  await list.requestContexts();

  // The days and stops are passed along with the trip, so the record and its parts go out in one
  // POST.
  const Days = ['Monday', 'Tuesday'].map((Text) => ({ Text, Stops: [{ Text: `${Text}'s stop` }] }));
  form.setBindingContext((list as ODataListBinding).create({ Text: 'New', Days }, skipsRefresh));
  // Reads the controls anew at each call, since items can be replaced while the record is saved.
  // The order is Monday, its stop, Tuesday, its stop, so index 2 is the text of the second day and
  // index 3 its stop.
  const fields = () =>
    (days.getItems() as VBox[]).flatMap((each) => {
      const [text, below] = each.getItems() as [Input, VBox];
      return [text, ...(below.getItems() as Input[])];
    });
  return { form, days, fields, shown: () => fields().map((field) => field.getValue()) };
}

// Refused requests are part of many tests here, and their log entries would only clutter the
// output.
beforeEach(() => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
});
afterEach(() => {
  vi.restoreAllMocks();
});

const SAVING = 'POST Trips';
const refuse = (): AnswerRecord => ({ status: 400, json: { error: { message: 'No' } } });
/**
 * What the four fields hold once the second day and its stop have been changed.
 */
const ENTERED = ['Monday', "Monday's stop", 'Day 2', 'Stop 2'];

// Besides its title, a case names the request during which the user types and how the service
// answers the POST. Where it answers without the parts, the list has to read them afterwards,
// which is the moment of the fourth case.
it.each<[string, string, Answers['created']?]>([
  ['the service answers with them', SAVING],
  [
    'it answers in another order',
    SAVING,
    (trip) => ({ status: 201, json: { ...trip, Days: trip.Days.reverse() } }),
  ],
  ['it answers without them', SAVING, ({ Days: _, ...json }) => ({ status: 201, json })],
  [
    'they are being read after that',
    'GET Trips/Days',
    ({ Days: _, ...json }) => ({ status: 201, json }),
  ],
  ['it refuses the record at first', SAVING, refuse],
])('what is typed stays in view and is saved next where %s', async (_, moment, created) => {
  const inView: string[][] = [];
  let isTyped = false;
  const answers: Answers = {
    created,
    onRequest(request) {
      // Types once. A refused record is sent by a second POST, and typing again then would hide a
      // loss of the first input.
      if (request === moment && !isTyped) {
        isTyped = true;
        fields()[2]!.setValue('Day 2');
        fields()[3]!.setValue('Stop 2');
      }
      if (isTyped) {
        // Taken at each request from the typing on, so even a short return of the old texts would
        // be noticed. The texts are sorted because the service may answer in another order.
        inView.push(shown().sort());
      }
    },
  };
  const { model, trips } = openTrips(answers, 'later');
  const { form, fields, shown } = await createTrip(model);
  await platform.flush();

  await model.submitBatch('later');
  // If the typing happened during the POST, it is still waiting after this save. In the case of
  // the later read nothing has been typed yet, so no change is pending until the flush below.
  expect(model.hasPendingChanges()).toBe(moment === SAVING);
  await platform.flush();
  expect(model.hasPendingChanges()).toBe(true);
  // From here on the service accepts what it is sent and answers with the whole record.
  answers.created = undefined;
  await model.submitBatch('later');
  await platform.flush();
  inView.push(shown().sort());
  expect(model.hasPendingChanges()).toBe(false);
  // The set has one member if the view showed the same four texts at every moment.
  expect(new Set(inView.map(String))).toEqual(new Set([String([...ENTERED].sort())]));
  // One trip is stored, also where the first attempt was refused, and its days keep the order in
  // which they were entered.
  expect(trips).toMatchObject([
    { Days: [{ Text: 'Monday' }, { Text: 'Day 2', Stops: [{ Text: 'Stop 2' }] }] },
  ]);
  form.destroy();
});

// The last function runs right after the typing, while the POST is on its way. The text before it
// is what both the field and the service must have in the end.
it.each<[string, string, string, (model: ODataModel) => unknown]>([
  ['what is typed goes out by itself in an automatic group', '$auto', 'typed', () => {}],
  [
    'what is typed goes out with a save that begins meanwhile',
    'later',
    'typed',
    (model) => model.submitBatch('later'),
  ],
  [
    'what is typed is taken back with all changes',
    'later',
    'Tuesday',
    (model) => model.resetChanges(),
  ],
])('%s', async (_, groupId, text, act) => {
  const answers = {
    onRequest(request: string) {
      if (request === SAVING) {
        // The POST has left with Tuesday in it, so the new text needs a request of its own, or has
        // to vanish when the changes are reset.
        fields()[2]!.setValue('typed');
        act(model);
      }
    },
  };
  const { model, trips } = openTrips(answers, groupId);
  const { form, fields, shown } = await createTrip(model);
  await platform.flush();
  await model.submitBatch(groupId);
  await platform.flush();
  expect([shown()[2], trips[0]!.Days[1].Text, model.hasPendingChanges()]).toEqual([
    text,
    text,
    false,
  ]);
  form.destroy();
});

it('what is typed while the parts could not be read is saved, too', async () => {
  let failures = 1;
  const answers: Answers = {
    created: ({ Days: _, ...json }) => ({ status: 201, json }),
    onRequest(request) {
      if (request === 'GET Trips/Days' && failures > 0) {
        failures -= 1;
        // Fails the first read of the days that follows the save. The record itself has been
        // created by then.
        throw new Error('The connection is lost');
      }
    },
  };
  const { model, trips } = openTrips(answers, 'later');
  const { form, fields, shown } = await createTrip(model);
  await platform.flush();
  await model.submitBatch('later');
  await platform.flush();
  fields()[0]!.setValue('typed');
  await model.submitBatch('later');
  await platform.flush();
  // That failures is 0 proves that the read was indeed attempted and lost; otherwise the test
  // would pass without its special situation.
  expect([shown()[0], trips[0]!.Days[0].Text, failures]).toEqual(['typed', 'typed', 0]);
  form.destroy();
});

it('what is typed or deleted while the record is being saved counts also where the page has gone on to another one', async () => {
  const answers: Answers = {
    onRequest(request) {
      if (request === SAVING) {
        fields()[0]!.setValue('typed');
        fields()[1]!.setValue('stop');
        // The delete needs the context of Tuesday's field, so it comes before the form loses its
        // own context, after which there are no such fields.
        (fields()[2]!.getBindingContext() as Context).delete();
        form.setBindingContext(null);
      }
    },
  };
  const { model, trips } = openTrips(answers, 'later');
  const { form, fields } = await createTrip(model);
  await platform.flush();
  // The first save creates the trip. The changes and the deletion made meanwhile wait for the
  // second.
  for (let save = 0; save < 2; save += 1) {
    await Promise.all([model.submitBatch('later'), platform.flush()]);
  }
  expect(trips[0]!.Days).toMatchObject([{ Text: 'typed', Stops: [{ Text: 'stop' }] }]);
  form.destroy();
});

/**
 * Adds a part through the list binding of the control, so the control has to have a context
 * already.
 */
const add = (list: VBox, Text: string) =>
  (list.getBinding('items') as ODataListBinding).create({ Text });

/** A list of the days of a trip, and one of the stops of a day. */
const showParts = (model: ODataModel) =>
  ['Days', 'Stops'].map((path) => {
    const template = new Input({ value: '{Text}' });
    return new VBox({ models: model, items: { path, template } });
  }) as [VBox, VBox];

it('what is typed into a part of a part counts where its list has gone on, also if both were added during the save', async () => {
  const answers: Answers = {
    onRequest(request) {
      if (request === SAVING) {
        // The trip is still being created, so the new day hangs on a record without a key, and the
        // stop on a day without one.
        stops.setBindingContext(add(days, 'day'));
        add(stops, 'stop');
      } else if (request === 'POST Trips/Days') {
        // Now the day is on its way. The text is entered first, since the field is gone once the
        // list has no context.
        (stops.getItems()[0] as Input).setValue('typed');
        stops.setBindingContext(null);
      }
    },
  };
  const { model, trips } = openTrips(answers, '$auto');
  const [days, stops] = showParts(model);
  const list = model.bindList('/Trips') as ODataListBinding;
  await Promise.all([list.requestContexts(), platform.flush()]);
  days.setBindingContext(list.create({ Text: 'New' }));
  await platform.flush();
  // One day with one stop: both additions arrive, neither is sent twice, and the stop has the text
  // typed last.
  expect(trips[0]!.Days).toMatchObject([{ Text: 'day', Stops: [{ Text: 'typed' }] }]);
  days.destroy();
  stops.destroy();
});

it('what is added to a new row while that is being saved is saved, too, where the page goes on to another record', async () => {
  const answers: Answers = {
    onRequest(request) {
      if (request === 'POST Trips/Days') {
        // The day has no key yet, so the stop has to wait for the answer, although the list that
        // holds the day loses its context in the next step.
        add(stops, 'stop');
        days.setBindingContext(null);
      }
    },
  };
  const { model, trips } = openTrips(answers, '$auto');
  trips.push({ ID: 'a', Text: 'Trip', Days: [] });
  const [days, stops] = showParts(model);
  const list = model.bindList('/Trips') as ODataListBinding;
  const [[trip]] = await Promise.all([list.requestContexts(), platform.flush()]);
  days.setBindingContext(trip);
  await platform.flush();
  // The stops list stays on the new day, while the days list leaves the trip during the POST.
  stops.setBindingContext(add(days, 'day'));
  await platform.flush();
  expect(trips[0]!.Days).toMatchObject([{ Text: 'day', Stops: [{ Text: 'stop' }] }]);
  days.destroy();
  stops.destroy();
});

it('what is added to a new record while that is being saved is saved, too, where its list has to be read again, since others have deleted a row', async () => {
  // Holds back requests and answers, so that the test decides what is let through before its next
  // step.
  const network = new HeldNetwork(() => 0);
  const { model, trips } = openTrips({ onRequest: () => {} }, '$auto');
  trips.push({ ID: 'a', Text: 'Trip', Days: [] });
  const parameters = { $expand: { Days: true } };
  const template = new Input({ value: '{Text}' });
  const list = new VBox({ models: model, items: { path: '/Trips', parameters, template } });
  const days = new VBox({ models: model, items: { path: 'Days', template: template.clone() } });
  await network.finish();
  const rows = list.getBinding('items') as ODataListBinding;

  // Other users have deleted the trip. The client does not know yet and learns it from the side
  // effects requested next.
  trips.length = 0;
  rows.getHeaderContext()!.requestSideEffects(['Text'], '$auto');
  await network.letThrough(0);
  const trip = rows.create({ Text: 'New' });
  // The new trip is kept alive once it has been created, so it does not depend on being among the
  // rows that are read again.
  trip.created()!.then(() => trip.setKeepAlive(true));
  days.setBindingContext(trip);
  await network.letThrough(1);
  // Added after the trip was created on the client but before all of its answers were let through,
  // so the day meets both the save and the new read of the list.
  (days.getBinding('items') as ODataListBinding).create({ Text: 'added' });
  await network.finish();
  expect(trips[0]!.Days).toMatchObject([{ Text: 'added' }]);
  // The day must also stay in view, once, and not just reach the service.
  expect(days.getItems().map((field) => (field as Input).getValue())).toEqual(['added']);
  list.destroy();
  days.destroy();
});

it.each([
  ['a list of sums', { group: { Text: {} } }],
  ['a tree', { hierarchyQualifier: 'Tree' }],
])(
  '%s of parts beside their list shows those of a new record once it is saved',
  async (_, $$aggregation) => {
    const { model } = openTrips({ onRequest() {} }, 'later');
    const template = new Input({ value: '{Text}' });
    const items = { path: 'Days', parameters: { $$aggregation }, template };
    // Shows the same days as the plain list beside it, but through an aggregation, which the
    // service has to supply. A single day is enough here, since its row looks the same as plain
    // row, as sum and as tree.
    const summary = new VBox({ models: model, items });
    const [days, stops] = showParts(model);
    const list = model.bindList('/Trips') as ODataListBinding;
    const trip = list.create({ Text: 'New' });
    for (const each of [summary, days]) {
      each.setBindingContext(trip);
    }
    await platform.flush();
    // Added to the plain list alone. The other list can know of it only from what is read after
    // the save.
    add(days, 'Monday');
    await Promise.all([model.submitBatch('later'), platform.flush()]);
    await trip.created();
    // The trip is saved at this point, and the flush lets the list beside it read its rows.
    await platform.flush();
    const shown = [summary, days].map((each) =>
      (each.getItems() as Input[]).map((row) => row.getValue()),
    );
    expect(shown).toEqual([['Monday'], ['Monday']]);
    for (const each of [summary, days, stops]) {
      each.destroy();
    }
  },
);

it('a part that is being deleted stays so where its form goes away and comes back meanwhile', async () => {
  const { model } = openTrips({ onRequest() {} }, 'later');
  const { form, days } = await createTrip(model);
  await platform.flush();
  const network = new HeldNetwork(() => 0);
  const trip = form.getBindingContext();
  const saving = model.submitBatch('later');
  // Lets the save proceed so far that the record is on its way before Tuesday is deleted.
  await network.letThrough(0);
  (days.getItems()[1]!.getBindingContext() as Context).delete();
  // Takes the context away and gives the same one back, so the list of days has to take up its
  // former state, including the pending deletion.
  form.setBindingContext(null);
  form.setBindingContext(trip);
  await network.letThrough(0);
  const rows = (days.getBinding('items') as ODataListBinding).getAllCurrentContexts();
  // The deleted day is still among the contexts, marked as such; if the mark were lost, Tuesday
  // would reappear in the form.
  expect(rows.map((row) => row.isDeleted())).toEqual([false, true]);
  await Promise.all([saving, network.finish()]);
  form.destroy();
});

it('a part that is deleted while its record is on its way is not created where the form has gone and the record is refused', async () => {
  const answers: Answers = { onRequest() {}, created: refuse };
  const { model, trips } = openTrips(answers, 'later');
  const { form, days } = await createTrip(model);
  await platform.flush();
  const network = new HeldNetwork(() => 0);
  const saving = model.submitBatch('later');
  await network.letThrough(0);
  // Not awaited here, since it cannot settle before the held requests are let through.
  const deletion = (days.getItems()[1]!.getBindingContext() as Context).delete();
  form.setBindingContext(null);
  await Promise.all([saving, deletion, network.finish()]);
  // The second attempt is accepted. It must send the trip without Tuesday, although the form that
  // showed the days is gone.
  delete answers.created;
  await Promise.all([model.submitBatch('later'), network.finish()]);
  expect(trips[0]!.Days.map(({ Text }: Row) => Text)).toEqual(['Monday']);
  form.destroy();
});

it('a part of a part that is added and saved while the record is on its way is created', async () => {
  const answers: Answers = {
    onRequest(request) {
      if (request === SAVING) {
        const stops = fields()[3]!.getParent() as VBox;
        // Index 3 is Tuesday's stop, so the parent of that field is the list of Tuesday's stops.
        // The last argument puts the new stop at the end.
        (stops.getBinding('items') as ODataListBinding).create({ Text: 'Late' }, false, true);
        // Starts another save of the same group within the first one, when the trip and Tuesday do
        // not have their keys yet.
        model.submitBatch('later');
      }
    },
  };
  const { model, trips } = openTrips(answers, 'later');
  const { form, fields } = await createTrip(model);
  await platform.flush();
  await Promise.all([model.submitBatch('later'), platform.flush()]);
  await platform.flush();
  expect(trips[0]!.Days[1].Stops).toMatchObject([{ Text: "Tuesday's stop" }, { Text: 'Late' }]);
  // Nothing may be left over, which would be the case if the inner save had ended without sending
  // the late stop.
  expect(model.hasPendingChanges()).toBe(false);
  form.destroy();
});

it('who takes back the changes while the record is being saved takes back the parts that were added meanwhile', async () => {
  const answers: Answers = {
    onRequest(request) {
      if (request === SAVING) {
        const list = days.getBinding('items') as ODataListBinding;
        // A part that is added and deleted at once leaves nothing to take back, and the reset
        // below has to cope with that.
        list.create({ Text: 'Deleted' }, false, true).delete();
        list.create({ Text: 'Late' }, false, true);
        // The trip itself is already on its way and is not taken back, so it is stored with its
        // two original days.
        model.resetChanges('later');
      }
    },
  };
  const { model, trips } = openTrips(answers, 'later');
  const { form, days, shown } = await createTrip(model);
  await platform.flush();
  // The second save would send whatever the reset had left behind.
  for (let save = 0; save < 2; save += 1) {
    await Promise.all([model.submitBatch('later'), platform.flush()]);
  }
  expect([shown().includes('Late'), model.hasPendingChanges()]).toEqual([false, false]);
  expect(trips[0]!.Days.map(({ Text }: Row) => Text)).toEqual(['Monday', 'Tuesday']);
  form.destroy();
});

it.each(['accepts', 'refuses'])(
  'a part is deleted also where the service %s the record',
  async (how) => {
    const answers: Answers = {
      created: how === 'refuses' ? refuse : undefined,
      onRequest(request) {
        // A refused record brings a second POST. By then Tuesday and its stop are gone and two
        // fields are left, so the condition keeps the test from deleting again.
        if (request === SAVING && fields().length === 4) {
          (fields()[2]!.getBindingContext() as Context).delete();
        }
      },
    };
    const { model, trips } = openTrips(answers, 'later');
    const { form, fields, shown } = await createTrip(model);
    await platform.flush();
    await model.submitBatch('later');
    await platform.flush();
    // Something is pending in both cases: the deletion of a saved day, or the refused record that
    // has yet to be created.
    expect([shown(), model.hasPendingChanges()]).toEqual([['Monday', "Monday's stop"], true]);

    answers.created = undefined;
    await model.submitBatch('later');
    await platform.flush();
    expect([shown(), model.hasPendingChanges()]).toEqual([['Monday', "Monday's stop"], false]);
    expect(trips).toMatchObject([{ Days: [{ Text: 'Monday' }] }]);
    form.destroy();
  },
);

// New parts go on top unless they are added at the end. On top, the later one stands first, which
// gives Late 2, Late 1.
it.each<[string, boolean, string[], Answers['created']?]>([
  ['above it meanwhile', false, ['Late 2', 'Late 1', 'Monday', 'Tuesday']],
  ['below it meanwhile', true, ['Monday', 'Tuesday', 'Late 1', 'Late 2']],
  [
    'below it meanwhile, where the service answers without them',
    true,
    ['Monday', 'Tuesday', 'Late 1', 'Late 2'],
    ({ Days: _, ...json }) => ({ status: 201, json }),
  ],
])(
  'who types into a part goes on there, with those added %s',
  async (_, isAtEnd, texts, created) => {
    // Pairs each text with the id of its control. Equal pairs before and after a save mean that
    // the same field still shows the same part, so the focus and the cursor are not lost. The
    // pattern takes the days and leaves out the stops, whose texts end in stop.
    const days = () =>
      fields()
        .filter((field) => /day$|^Late/.test(field.getValue()))
        .map((field) => [field.getValue(), field.getId()]);
    let former: string[][] = [];
    const answers: Answers = {
      created,
      onRequest(request) {
        if (request === SAVING) {
          const box = fields()[0]!.getParent()!.getParent() as VBox;
          const list = box.getBinding('items') as ODataListBinding;
          list.create({ Text: 'Late 1' }, false, isAtEnd);
          list.create({ Text: 'Late 2' }, false, isAtEnd);
          // Noted right after both parts were added, while the record is on its way; the view must
          // look like this after each of the two saves.
          former = days();
        }
      },
    };
    const { model, trips } = openTrips(answers, 'later');
    const { form, fields } = await createTrip(model);
    await platform.flush();
    for (let save = 0; save < 2; save += 1) {
      await Promise.all([model.submitBatch('later'), platform.flush()]);
      // Checked in each round, because the first save replaces the data of the record and the
      // second creates the late parts.
      expect(days()).toEqual(former);
    }
    expect([former.map(([text]) => text), trips[0]!.Days.length]).toEqual([texts, 4]);
    form.destroy();
  },
);

it.each([
  ['with', false],
  ['with', true],
  ['without', false],
  ['without', true],
])(
  'who types into a new part goes on there while the service answers the record %s its parts, not read again: %s',
  async (how, skipsRefresh) => {
    // Builds the answer with or without the days. Without them the list has to get its parts in
    // another way while the user is typing.
    const created = ({ Days, ...json }: Row) => ({
      status: 201,
      json: how === 'with' ? { ...json, Days } : json,
    });
    const { model, trips } = openTrips({ created, onRequest() {} }, 'later');
    const { form, days, fields } = await createTrip(model, skipsRefresh);
    await platform.flush();
    const network = new HeldNetwork(() => 0);
    const saved = model.submitBatch('later');
    await network.letThrough(1);
    // The text is empty at first, and the new day goes to the end, where the last field is found
    // below.
    (days.getBinding('items') as ODataListBinding).create({ Text: '' }, true, true);
    await network.letThrough(0);
    fields().at(-1)!.focus();
    // The three letters are typed at different stages: during the save, after a further answer,
    // and when nothing is on its way any more.
    type('a');
    await network.letThrough(1);
    type('b');
    await saved;
    // Has to be read before the rest is let through and the group is submitted again; at this
    // point the new day is not saved yet.
    const isPending = model.hasPendingChanges();

    await network.finish();
    type('c');
    // Leaving the field hands its text over to the model, so it must happen before the last save.
    (document.activeElement as HTMLElement).blur();
    await Promise.all([model.submitBatch('later'), network.finish()]);
    form.destroy();
    const texts = trips[0]!.Days.map(({ Text }: Row) => Text);
    // The text abc proves that one field has kept its focus and its content throughout. A field
    // replaced on the way would have lost some of the letters.
    expect([texts, isPending]).toEqual([['Monday', 'Tuesday', 'abc'], true]);
  },
);
