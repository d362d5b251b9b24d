/*
 * Drives a list binding of the OData v2 model against a scripted shop service and compares the
 * rows it shows, the events it fires and the requests it sends. A test scripts answers by method
 * and path, creates a model and a binding, and a Viewer reads its window again whenever the
 * binding fires refresh or change. Answers can be replaced between two steps, so the order of
 * scripting, acting and flushing is part of each scenario. Where the order of arrival matters, a
 * HeldNetwork keeps answers back until the test lets them through.
 */
import { describe, expect, it, vi } from 'vitest';
import Log from '../../../../../../src/kaw/base/Log.ts';
import { Message } from '../../../../../../src/kaw/ui/core/message/Message.ts';
import { Context as GeneralContext } from '../../../../../../src/kaw/ui/model/Context.ts';
import { Filter } from '../../../../../../src/kaw/ui/model/Filter.ts';
import type { Context } from '../../../../../../src/kaw/ui/model/odata/v2/Context.ts';
import type {
  ListParameters,
  ODataListBinding,
} from '../../../../../../src/kaw/ui/model/odata/v2/ODataListBinding.ts';
import { ODataModel } from '../../../../../../src/kaw/ui/model/odata/v2/ODataModel.ts';
import type { ODataModelSettings } from '../../../../../../src/kaw/ui/model/odata/v2/types.ts';
import { Sorter } from '../../../../../../src/kaw/ui/model/Sorter.ts';
import { HeldNetwork } from '../../../../../support/HeldNetwork.ts';
import { platform } from '../../../../../support/platform.ts';
import { ScriptedService } from '../../../../../support/ScriptedService.ts';
import { shopMetadata } from '../../../../../support/shopMetadata.ts';

/**
 * Alphabetical on purpose for the checks: the scripted service does not sort, so a request with an
 * ascending order by Name still gets rows in the right order. Adding a name changes the expected
 * lengths and the paths derived from positions.
 */
const NAMES = ['Axe', 'Bolt', 'Cap', 'Drill', 'Edge', 'File', 'Glue'];

/** A shop with these products, which sends no more than a page at a time. */
function open(names = NAMES, page = 1000) {
  const service = new ScriptedService(shopMetadata);
  // Keys start at 1 while positions start at 0, so Products(2) is the row at index 1, Bolt. Some
  // tests further down build their own rows with the position as key, where Products(1) is Bolt.
  const products = names.map((Name, index) =>
    service.entity(`Products(${index + 1})`, { ID: index + 1, Name }),
  );
  // The count is fixed at this moment and ignores filters. A test that adds products later has to
  // script a new count as well, or the binding is told the old number.
  service.answers['GET Products/$count'] = { body: String(names.length) };
  // Filters and sorters in the path have no effect here; rows are cut by $skip and $top alone. The
  // closure reads the same array that is returned to the test, so a product pushed later shows up
  // in the next answer.
  service.answers['GET Products'] = ({ path }) => {
    const [, skip = 0] = /\$skip=(\d+)/.exec(path) ?? [];
    const [, top = 1000] = /\$top=(\d+)/.exec(path) ?? [];
    const start = Number(skip);
    const rows = products.slice(start, start + Math.min(Number(top), page));
    // A next link is sent where the request wanted more than a page and rows remain. With 7
    // products and a page of 3, the reads from 0 and 3 get a link (3 and 6 are below 7), the read
    // from 6 gets one row and no link.
    const hasMore = Number(top) > page && start + page < products.length;
    const __next = `${service.url}/Products?$skiptoken=${start + page}`;
    return { d: { results: rows, ...(hasMore && { __next }) } };
  };
  return { service, products };
}

/** A control that shows a window of the list, and notes why it had to change. */
class Viewer {
  /**
   * Refresh events are noted with the prefix "refresh", change events by their bare reason, so one
   * array shows how the two kinds follow each other.
   */
  reasons: string[] = [];
  /**
   * The contexts from the latest read. They are replaced by an event and not by a direct
   * getContexts call of the test.
   */
  contexts: Context[] = [];
  readonly binding: ODataListBinding;

  /**
   * A length of 0 sets no window; the binding then asks for $top=1000, as the tests without a
   * window show.
   */
  constructor(binding: ODataListBinding, start = 0, length = 0) {
    this.binding = binding;
    const read = () => {
      this.contexts = binding.getContexts(start, length) as Context[];
    };
    // Both handlers read in the course of the event. Reading after a refresh is what makes the
    // binding request rows; reading after a change picks up those that have arrived.
    binding.attachRefresh((event) => {
      this.reasons.push(`refresh ${event.getParameter('reason')}`);
      read();
    });
    binding.attachChange((event) => {
      this.reasons.push(event.getParameter('reason'));
      read();
    });
    // Comes after the handlers are attached, so that a refresh fired during initialization is
    // noted and answered with a read.
    binding.initialize();
  }

  /**
   * Values are looked up at the time of access, from the contexts of the last event. A test that
   * wants to compare an earlier state has to keep the returned array before it goes on.
   */
  get names(): string[] {
    return this.contexts.map((context) => context.getProperty('Name'));
  }
}

/**
 * Sets up the usual start of a test. The flush at the end lets the first read finish, so callers
 * that want to act while rows are under way build the model and the viewer themselves.
 */
async function show(
  service: ScriptedService,
  parameters: ListParameters = {},
  [start, length]: [number?, number?] = [],
  settings: ODataModelSettings = {},
) {
  const model = new ODataModel(service.url, settings);
  const binding = model.bindList('/Products', null, undefined, undefined, parameters);
  const viewer = new Viewer(binding, start, length);
  await platform.flush();
  return { model, binding, viewer };
}

describe('rows', () => {
  // The first refresh comes once the metadata is known, the change once rows are there. Count and
  // rows are two requests in the log but travel in one batch.
  it('arrive when the metadata is there, with their number', async () => {
    const { service } = open();
    const { binding, viewer } = await show(service, {}, [0, 3]);

    expect(viewer.names).toEqual(['Axe', 'Bolt', 'Cap']);
    expect(viewer.reasons).toEqual(['refresh Refresh', 'Change']);
    expect(service.log).toEqual(['GET Products/$count', 'GET Products?$skip=0&$top=3']);
    expect([service.batches, binding.getLength(), binding.isLengthFinal()]).toEqual([1, 7, true]);
  });

  // The first window loads rows 0 and 1, the direct call loads row 5. Asking for 0 to 6 then leads
  // to one request from 2 with $top=5, which reads row 5 a second time rather than splitting the
  // gap into two requests.
  it('are read where they are missing, in one piece', async () => {
    const { service } = open();
    const { binding } = await show(service, {}, [0, 2]);
    binding.getContexts(5, 1);
    await platform.flush();
    // Rows 0, 1 and 5 are there, yet 2 contexts come back: the result ends at the first gap, and
    // row 5 is not moved up behind row 1.
    expect(binding.getContexts(0, 7).length).toBe(2);
    await platform.flush();

    // The first two entries, the count and the initial window, are left out of the comparison.
    expect(service.log.slice(2)).toEqual([
      'GET Products?$skip=5&$top=1',
      'GET Products?$skip=2&$top=5',
    ]);
    expect(binding.getContexts(0, 7).length).toBe(7);
    // The third argument asks for 100 rows beyond the window. As the length of 7 is final and the
    // rows are loaded, nothing is left to request and the marker dataRequested is absent.
    expect(binding.getContexts(0, 7, 100)).not.toHaveProperty('dataRequested');
  });

  // Pages of 3 bring 7 names as 3, 3 and 1. Without a count the end follows from the last page,
  // which has no next link, so the length has to become final at 7 in both cases.
  it.each<[string, ListParameters]>([
    ['a count', {}],
    ['none', { countMode: 'None' }],
  ])('go on behind a page that the server has cut, with %s', async (_title, parameters) => {
    const { service } = open(NAMES, 3);
    const { binding, viewer } = await show(service, parameters);

    expect(viewer.names).toEqual(NAMES);
    expect([binding.getLength(), binding.isLengthFinal()]).toEqual([7, true]);
  });

  // The request for 1000 rows brings 7. With the count known to be 7, this short answer must not
  // lead to another request from row 7.
  it('are not asked for beyond their end while they are counted', async () => {
    const { service } = open();
    const { binding } = await show(service, {}, [], { useBatch: false });
    // Without batches the two requests are separate and their order is not part of the check,
    // hence the sort.
    expect(service.log.sort()).toEqual(['GET Products/$count', 'GET Products?$skip=0&$top=1000']);
    expect([binding.getLength(), binding.isLengthFinal()]).toEqual([7, true]);
  });

  // A count of 40 is believed although one row came. Text that is no number, or a negative number,
  // is not taken as a length; the one row that arrived then gives the length 1.
  it.each([
    ['40', 40],
    ['many', 1],
    ['-1', 1],
    ['', 1],
  ])('come with their number when asked to: %s', async (__count, length) => {
    const { service } = open();
    service.answers['GET Products'] = {
      d: { results: [service.entity('Products(1)', { ID: 1, Name: 'Axe' })], __count },
    };
    const { binding } = await show(service, { countMode: 'Inline' }, [0, 1]);

    // Inline counting puts $inlinecount into the row request, so no separate $count request may
    // appear.
    expect(service.log).toEqual(['GET Products?$skip=0&$top=1&$inlinecount=allpages']);
    expect(binding.getLength()).toBe(length);
  });

  // The service claims 40 rows but has 0 or 2, while the window wants 5. The binding has to settle
  // on what really came; if it went on believing 40, it would keep asking for the rows that seem
  // to be missing.
  it.each([
    ['none', 0],
    ['some', 2],
  ])('are not asked for again where the number is too high and %s come', async (_title, length) => {
    const { service } = open(NAMES.slice(0, length));
    const answer = service.answers['GET Products'] as (request: { path: string }) => { d: object };
    service.answers['GET Products'] = (request) => {
      // From the tenth logged request on the claim drops to 0, which gives a binding that keeps
      // asking a way to end. Such a run would still fail at the limit of fewer than five requests.
      const __count = service.log.length < 10 ? '40' : '0';
      return { d: { ...answer(request).d, __count } };
    };
    const { binding, viewer } = await show(service, { countMode: 'Inline' }, [0, 5]);

    expect([viewer.names.length, binding.getLength()]).toEqual([length, length]);
    expect(service.log.length).toBeLessThan(5);
  });

  // An empty page with a next link is not the end of the list. The three rows are spread over
  // pages 1 and 4, with empty pages before and between, and reading has to go on in both operation
  // modes.
  it.each<ListParameters>([{}, { operationMode: 'Client' }])(
    'go on behind pages of which the service shows nothing: %o',
    async (parameters) => {
      const { service, products } = open();
      // Each entry is a page and holds positions in products. The last page has no link, as next
      // is then 5 and no longer below the number of pages.
      const pages = [[], [0], [], [], [1, 2]];
      service.answers['GET Products'] = ({ path }) => {
        // A request without a token gets page 0, which is empty. The rows can therefore be reached
        // just by following the links, not by asking again with a higher $skip.
        const [, token = 0] = /\$skiptoken=(\d)/.exec(path) ?? [];
        const next = Number(token) + 1;
        return {
          d: {
            results: pages[next - 1].map((index) => products[index]),
            ...(next < pages.length && { __next: `Products?$skiptoken=${next}` }),
          },
        };
      };
      const { viewer } = await show(service, parameters, [0, 3]);
      expect(viewer.names).toEqual(['Axe', 'Bolt', 'Cap']);
    },
  );

  // The token is taken from the growing log, so the links differ from one another and a comparison
  // with an earlier link would not reveal the loop. The binding has to give up by itself and treat
  // the list as empty with a final length.
  it('end where the service sends empty pages without end', async () => {
    const { service } = open();
    service.answers['GET Products'] = () => ({
      d: { results: [], __next: `Products?$skiptoken=${service.log.length}` },
    });
    vi.spyOn(Log, 'warning').mockImplementation(() => {});
    const { binding } = await show(service, {}, [0, 3]);
    expect([binding.getLength(), binding.isLengthFinal()]).toEqual([0, true]);
    expect(service.log.length).toBeLessThan(100);
  });

  // The window wants 5 rows and a page has 3, so further reading is needed. Answers after the
  // first carry no count, and the length must stay 7 instead of shrinking to the 5 rows that are
  // known.
  it('keep the number that came with the first of several pages', async () => {
    const { service } = open(NAMES, 3);
    const answer = service.answers['GET Products'] as (request: { path: string }) => { d: object };
    service.answers['GET Products'] = (request) => {
      const { d } = answer(request);
      return { d: request.path.includes('$skip=0') ? { ...d, __count: '7' } : d };
    };
    const { binding, viewer } = await show(service, { countMode: 'Inline' }, [0, 5]);

    expect(viewer.names).toHaveLength(5);
    expect([binding.getLength(), binding.isLengthFinal()]).toEqual([7, true]);
  });

  // A failed read must not be repeated by the next getContexts, otherwise a control that reads on
  // every change would ask without end. A refresh lifts this.
  it('that cannot be read are reported once, and asked for again by a refresh', async () => {
    const { service } = open();
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    const answer = service.answers['GET Products'];
    service.answers['GET Products'] = { status: 500 };
    const model = new ODataModel(service.url);
    const binding = model.bindList('/Products');
    const received: (boolean | string)[] = [];
    // Attached before the viewer is made, since its constructor starts the binding and with it the
    // first request.
    binding.attachDataRequested(() => received.push('requested'));
    binding.attachDataReceived((event) => received.push(!!event.getParameter('error')));
    const viewer = new Viewer(binding);
    await platform.flush();
    binding.getContexts();
    await platform.flush();

    // One pair of events although getContexts was called again after the failure; true stands for
    // an error parameter being present.
    expect(received).toEqual(['requested', true]);
    // The scripted count still says 7, but after the failed read the list reports a length of 0.
    expect([viewer.names, binding.getLength()]).toEqual([[], 0]);
    service.answers['GET Products'] = answer;
    binding.refresh();
    await platform.flush();
    expect(viewer.names).toEqual(NAMES);
  });

  // The read of further rows is started first and held, the deletion of Axe is carried through,
  // and then the held read fails. The failure must not bring back the state from before the
  // deletion, so Bolt alone remains.
  it('do not come back when they were deleted while further ones could not be read', async () => {
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    const { service } = open();
    // Refreshing after changes is switched off so that the deletion does not lead to a new read of
    // the list, which would hide the effect under test.
    const { binding, viewer } = await show(service, {}, [0, 2], { refreshAfterChange: false });
    const network = new HeldNetwork((below) => below - 1);
    binding.getContexts(0, 4);
    await network.letThrough(0);
    const deletion = viewer.contexts[0].delete();
    await network.letThrough(2);
    await deletion;
    // Set after the deletion has been answered, so that the failure strikes what is still held and
    // not the deletion.
    service.batchAnswer = { status: 500 };
    await network.finish();
    expect(viewer.names).toEqual(['Bolt']);
  });

  // Extended change detection compares two reads. The getContexts call after switching it on
  // supplies the state to compare with; the read in the viewer's change handler then yields the
  // difference.
  it('tell what has changed since the last window', async () => {
    const { service } = open(NAMES.slice(0, 3));
    const { model, binding, viewer } = await show(service);
    binding.enableExtendedChangeDetection(true);
    binding.getContexts();
    viewer.reasons = [];
    model.setProperty('/Products(2)/Name', 'Belt');

    expect(viewer.reasons).toEqual(['Change']);
    // A changed value counts as the row being deleted and inserted at the same place. Products(2)
    // is at index 1, so both entries have that index.
    expect((viewer.contexts as any).diff).toEqual([
      expect.objectContaining({ type: 'delete', index: 1 }),
      expect.objectContaining({ type: 'insert', index: 1 }),
    ]);
  });

  // One change handler changes a second row before the next handler has read the first change.
  // Neither the list's difference nor the property bindings may lose one of the two updates.
  it('tell of each changed row, also where one changes before the other is told of', async () => {
    const { model, viewer } = await show(open().service);
    const shown = viewer.contexts.map((context) => model.bindProperty('Name', context));
    const follower = model.bindList('/Products');
    // A set, because a changed row is reported as a deletion and an insertion with the same index.
    const told = new Set<number>();
    const read = () => {
      const { diff = [] } = follower.getContexts() as { diff?: { index: number }[] };
      diff.forEach(({ index }) => void told.add(index));
    };
    const changeAnother = () => {
      // Detaching comes first: setProperty fires change again, and a handler that was still
      // attached would call itself over and over.
      follower.detachChange(changeAnother);
      model.setProperty('/Products(5)/Name', 'Eel');
    };
    shown.forEach((name) => void name.attachChange(() => {}));
    follower.enableExtendedChangeDetection(true);
    follower.attachRefresh(read).attachChange(read).initialize();
    await platform.flush();

    // Drops the indexes reported by the first load, so that what follows counts the two later
    // changes alone.
    told.clear();
    // The reading handler is attached again behind the changing one, which makes the second change
    // happen before the first is read.
    follower.detachChange(read).attachChange(changeAnother).attachChange(read);
    model.setProperty('/Products(2)/Name', 'Bee');
    expect([...told].sort()).toEqual([1, 4]);
    expect(shown.map((name) => name.getValue()).join()).toBe('Axe,Bee,Cap,Drill,Eel,File,Glue');
  });

  // The context is of the general class and not made by the model. The first change concerns
  // another row, so the update has to cope with such a context when it is not affected as well as
  // when it is.
  it('can be shown through contexts that an application has made itself', async () => {
    const { model } = await show(open().service);
    const name = model.bindProperty('Name', new GeneralContext(model, '/Products(3)') as Context);
    name.attachChange(() => {});
    model.setProperty('/Products(2)/Name', 'Bee');
    model.setProperty('/Products(3)/Name', 'Cup');
    expect(name.getValue()).toBe('Cup');
  });

  // With a threshold of 10 and a count of 7 the collection is read whole, without $skip and $top.
  // Filtering by ID above 4 leaves Edge, File and Glue, and the descending sorter turns them
  // round, with no request and no flush.
  it('of a collection that is small enough are worked on here', async () => {
    const { service } = open();
    const settings: ListParameters = { operationMode: 'Auto', threshold: 10 };
    const { binding, viewer } = await show(service, settings, [0, 3]);
    expect(service.log).toEqual(['GET Products/$count', 'GET Products']);
    binding.filter(new Filter('ID', 'GT', 4)).sort(new Sorter('Name', true));

    expect(viewer.names).toEqual(['Glue', 'File', 'Edge']);
    expect(service.log.length).toBe(2);
    const large = await show(service, { ...settings, threshold: 5 }, [0, 2]);
    // A threshold of 5 is below the count of 7, so a window is read instead: 2 rows wanted plus
    // the threshold of 5 give $top=7.
    expect(service.log.slice(2)).toEqual(['GET Products/$count', 'GET Products?$skip=0&$top=7']);
    expect(large.viewer.names).toEqual(['Axe', 'Bolt']);
  });

  // The decision rests on the count without filters, 700 against a threshold of 5. It says nothing
  // about the filtered list, so a second count with the filter is needed, and its 9 becomes the
  // length.
  it('of a collection that is too large are left to the server, with filters and sorters', async () => {
    const { service } = open();
    service.answers['GET Products/$count'] = ({ path }) => ({
      body: path.includes('filter') ? '9' : '700',
    });
    const model = new ODataModel(service.url);
    const binding = model.bindList(
      '/Products',
      null,
      new Sorter('Name'),
      new Filter('ID', 'GT', 3),
      {
        operationMode: 'Auto',
        threshold: 5,
      },
    );
    new Viewer(binding, 0, 2);
    await platform.flush();

    expect([binding.getLength(), binding.isLengthFinal()]).toEqual([9, true]);
    expect(service.log).toEqual([
      'GET Products/$count',
      'GET Products/$count?$filter=ID gt 3',
      'GET Products?$skip=0&$top=7&$orderby=Name asc&$filter=ID gt 3',
    ]);
  });

  // In Auto mode the count normally decides how to read. When it fails, the rows must come
  // nevertheless, and the failure is left as a warning.
  it('come also when the server cannot count them', async () => {
    const { service } = open();
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    const log = vi.spyOn(Log, 'warning').mockImplementation(() => {});
    service.answers['GET Products/$count'] = { status: 404, body: 'no such' };
    const { viewer } = await show(service, { operationMode: 'Auto', threshold: 10 });

    expect(viewer.names).toEqual(NAMES);
    expect(log.mock.calls[0][0]).toBe(
      'Request for $count failed: HTTP request failed, 404, Answer',
    );
  });
});

describe('sorters and filters', () => {
  // Sorting and filtering directly after each other fires a refresh for each, but leads to one
  // count and one read, and the change that follows carries the later reason.
  it('go to the server', async () => {
    const { service } = open();
    const { binding, viewer } = await show(service, {
      select: 'ID,Name',
      custom: { search: 'a b' },
    });
    // Emptied in place, since the service goes on writing to this same array.
    service.log.length = 0;
    viewer.reasons = [];
    binding.sort(new Sorter('Price'));
    binding.filter([new Filter('Price', 'GT', '5'), new Filter('Price', 'EQ', '1')], 'Application');
    await platform.flush();

    expect(viewer.reasons).toEqual(['refresh Sort', 'refresh Filter', 'Filter']);
    // Two filters on the same property are joined with "or", and the values get the literal form
    // for decimals, 5m and 1m. The count request has this part of the query but neither order nor
    // selection, which do not affect a number.
    const query = '$filter=Price gt 5m or Price eq 1m&search=a b';
    expect(service.log).toEqual([
      `GET Products/$count?${query}`,
      `GET Products?$skip=0&$top=1000&$orderby=Price asc&${query}&$select=ID,Name`,
    ]);
    // The download address repeats the query in encoded form, so the slash of the format becomes
    // %2F and spaces become %20. It has no $skip or $top, as a download is not bound to a window.
    expect(binding.getDownloadUrl('a/b')).toBe(
      `${service.url}/Products?$format=a%2Fb&$orderby=Price%20asc&$filter=Price%20gt%205m%20or%20Price%20eq%201m&search=a%20b&$select=ID,Name`,
    );
  });

  // The outcome of this filter is known beforehand. The list becomes empty without a request,
  // there is no address to download from, and a change is still fired so that a control clears its
  // rows.
  it('ask for nothing where nothing can fulfil them', async () => {
    const { service } = open();
    const { binding, viewer } = await show(service);
    service.log.length = 0;
    binding.filter(Filter.NONE);
    await platform.flush();

    expect([viewer.names, binding.getLength(), binding.getDownloadUrl()]).toEqual([[], 0, null]);
    expect(service.log).toEqual([]);
    expect(viewer.reasons.slice(-2)).toEqual(['refresh Filter', 'Change']);
  });

  // Two filters follow each other without a pause, and their counts differ, 99 and 3. Whatever
  // happens to the first count, the length must be that of the second filter.
  it('leave the count of an earlier filter aside', async () => {
    const { service } = open();
    const { binding } = await show(service, {}, [0, 1], { useBatch: false });
    service.answers['GET Products/$count'] = ({ path }) => ({
      body: path.includes('Old') ? '99' : '3',
    });
    binding.filter(new Filter('Name', 'EQ', 'Old'));
    binding.filter(new Filter('Name', 'EQ', 'New'));
    await platform.flush();

    expect(binding.getLength()).toBe(3);
  });

  // Count and rows are separate requests here, and rows that are there must be shown without
  // waiting for the count. The names are alphabetical already, so the check is about their
  // presence, not about sorting.
  it('bring the rows in another order also while these are still being counted', async () => {
    const { service } = open(NAMES.slice(0, 2));
    const { binding, viewer } = await show(service, {}, [], { useBatch: false });
    const network = new HeldNetwork((below) => below - 1);
    binding.refresh();
    await network.letThrough(2);
    binding.sort(new Sorter('Name'));
    await network.letThrough(2);
    // Taken before the remaining answers arrive. Read after finish, the names would be there in
    // any case and prove nothing.
    const { names } = viewer;
    await network.finish();
    expect(names).toEqual(['Axe', 'Bolt']);
  });

  // The refresh asked for during suspension is kept and made up for on resuming, as one refresh
  // followed by one change.
  it('wait with the rest while the binding is suspended', async () => {
    const { service } = open();
    const { binding, viewer } = await show(service);
    viewer.reasons = [];
    binding.suspend();
    binding.refresh();
    await platform.flush();
    expect(viewer.reasons).toEqual([]);
    binding.resume();
    await platform.flush();
    expect(viewer.reasons).toEqual(['refresh Refresh', 'Change']);
  });
});

describe('a list below an entity', () => {
  // A relative binding has no rows until a context is set. Changing the context replaces them, and
  // the deep path keeps the way through the category, although the row itself is a product.
  it('follows the context', async () => {
    const { service } = open();
    for (const id of [1, 2]) {
      service.answers[`GET Categories(${id})/Products`] = {
        d: { results: [service.entity(`Products(${id})`, { ID: id, Name: NAMES[id] })] },
      };
    }
    const model = new ODataModel(service.url, { defaultCountMode: 'None' });
    const binding = model.bindList('Products');
    const viewer = new Viewer(binding);
    await platform.flush();
    binding.setContext(model.getContext('/Categories(1)'));
    await platform.flush();
    expect(viewer.names).toEqual(['Bolt']);
    expect(viewer.contexts[0].getDeepPath()).toBe('/Categories(1)/Products(1)');

    binding.setContext(model.getContext('/Categories(2)'));
    await platform.flush();
    expect(viewer.names).toEqual(['Cap']);
    viewer.reasons = [];
    binding.setContext(null);
    // Going from null to undefined changes nothing, so a single Context event is expected. The
    // list is emptied at once, without a flush, and its length of 0 is final.
    binding.setContext(undefined);
    expect([viewer.names, viewer.reasons, binding.isLengthFinal()]).toEqual([
      [],
      ['Context'],
      true,
    ]);
  });

  // The filters are given while the parent does not exist on the server and no read can use them.
  // Once the parent is saved as Products(5), the first read of its parts has to carry them, with
  // either setting for preliminary contexts.
  it.each([true, false])(
    'has its filter also where the first one was new: preliminary contexts %s',
    async (preliminaryContext) => {
      const { service } = open([]);
      const { model, binding } = await show(service, {}, [], { preliminaryContext });
      const filters = [new Filter('Text', 'EQ', 'a')];
      const parts = model.bindList('Parts', null, undefined, filters, { countMode: 'None' });
      new Viewer(parts);
      const product = binding.create({ ID: 5 });
      parts.setContext(product);
      service.answers['POST Products'] = { d: service.entity('Products(5)', { ID: 5 }) };
      service.answers['GET Products(5)/Parts'] = { d: { results: [] } };
      model.submitChanges();
      await platform.flush();
      expect(service.log.at(-1)).toMatch(/^GET Products\(5\)\/Parts\?.*\$filter=Text eq 'a'$/);
    },
  );

  it('reads the rows itself where only the first page came with the entity, each time', async () => {
    const { service } = open();
    // Gives the listed properties a value of null, so that they are present in a row instead of
    // being absent from it.
    const others = { Price: null, Since: null, Opens: null, Size: null, CategoryID: null };
    const row = (ID: number) =>
      service.entity(`Products(${ID})`, { ...others, ID, Name: NAMES[ID - 1] });
    // Reassigned for each round; both answers below look at it when a request arrives.
    let rows = [1, 2].map(row);
    service.answers['GET Categories(1)'] = () => {
      const isCut = rows.length > 2;
      const Products = { results: rows.slice(0, 2), ...(isCut && { __next: 'Products?page=2' }) };
      return { d: service.entity('Categories(1)', { ID: 1, Products }) };
    };
    service.answers['GET Categories(1)/Products'] = () => ({ d: { results: rows } });
    const model = new ODataModel(service.url, { defaultCountMode: 'None' });
    const seen: string[][] = [];
    let viewer: Viewer | undefined;
    // The first and last rounds fit into the expanded answer and need no request of the list. The
    // second and third have 3 and 4 rows of which 2 are sent with a next link, so the list has to
    // read the collection itself.
    for (const ids of [[1, 2], [1, 2, 3], [2, 3, 4, 5], [5]]) {
      rows = ids.map(row);
      model.read('/Categories(1)', { urlParameters: { $expand: 'Products' } });
      await platform.flush();
      // Made once, after the first read, and kept. The later rounds thus show that a living list
      // notices each time whether the expanded rows are complete.
      viewer ??= new Viewer(model.bindList('Products', model.getContext('/Categories(1)')));
      seen.push(viewer.names);
    }
    expect(seen.map((names) => names.join(' '))).toEqual([
      'Axe Bolt',
      'Axe Bolt Cap',
      'Bolt Cap Drill Edge',
      'Edge',
    ]);
    // The slash matters: the reads with $expand contain "=Products" and are not counted, so the
    // two entries are the list's own reads.
    expect(service.log.filter((line) => line.includes('/Products'))).toHaveLength(2);
  });

  // A choice hands its key over as text, while the row holds a typed value. The comparison on this
  // side has to bring both together for each type: '12' must find the decimal '12.00', and
  // '2027-01-31' the timestamp 1801353600000, which is midnight UTC on that day.
  it.each([
    ['Edm.Int32', 12, '12'],
    ['Edm.Boolean', true, 'true'],
    ['Edm.Decimal', '12.00', '12'],
    ['Edm.DateTime', '/Date(1801353600000)/', '2027-01-31'],
    ['Edm.DateTimeOffset', '/Date(1801353600000)/', String(new Date(1_801_353_600_000))],
  ])(
    'finds rows by the key of a choice also where the model filters: %s',
    async (type, value, key) => {
      const { service, products } = open();
      const property = 'Name="CategoryID" Type=';
      const metadata = shopMetadata.replace(`${property}"Edm.Int32"`, `${property}"${type}"`);
      // Just Bolt gets a category, so any other name in the result would mean that a missing value
      // had matched.
      products[1].CategoryID = value;
      const parameters: ListParameters = { operationMode: 'Client' };
      const { binding, viewer } = await show(service, parameters, [], { metadata });
      binding.filter(new Filter('CategoryID', 'EQ', key));
      expect(viewer.names).toEqual(['Bolt']);
    },
  );

  // Rows that came with the parent are used without a request, and sorting and filtering then
  // happen here. Lists with custom parameters are the exception in this scenario and read for
  // themselves.
  it('takes the rows with which the entity was read', async () => {
    const { service } = open();
    const rows = NAMES.map((Name, ID) =>
      service.entity(`Products(${ID})`, {
        ...Object.fromEntries(
          ['Price', 'Since', 'Opens', 'Size', 'CategoryID'].map((n) => [n, null]),
        ),
        ID,
        Name,
      }),
    );
    service.answers['GET Categories(1)'] = {
      d: service.entity('Categories(1)', { ID: 1, Name: 'All', Products: { results: rows } }),
    };
    const model = new ODataModel(service.url, { refreshAfterChange: false });
    model.read('/Categories(1)', { urlParameters: { $expand: 'Products' } });
    await platform.flush();
    const context = model.getContext('/Categories(1)');
    // what a search finds among them leaves the others as they are
    service.answers['GET Categories(1)/Products'] = { d: [rows[0]] };
    const parameters: ListParameters = { custom: { search: 'Axe' }, countMode: 'None' };
    // This list receives Axe alone from the server. The lists made afterwards must still find the
    // seven rows that came with the category.
    const search = new Viewer(model.bindList('Products', context, [], [], parameters));
    await platform.flush();
    expect(search.names).toEqual(['Axe']);
    service.log.length = 0;
    const binding = model.bindList('Products', context, new Sorter('Name', true));
    const viewer = new Viewer(binding, 0, 2);

    // No flush before this check: the rows have to be there as soon as the list is started. The
    // window of 2 does not limit the length of 7.
    expect([viewer.names, binding.getLength()]).toEqual([['Glue', 'File'], 7]);
    binding.filter(new Filter('Name', 'LT', 'C'));
    expect(viewer.names).toEqual(['Bolt', 'Axe']);
    await platform.flush();
    expect(service.log).toEqual([]);
    // Such a list does not take new rows, and says so with an error instead of adding one.
    expect(() => binding.create()).toThrow(
      'The collection has been read via $expand while reading the parent entity',
    );

    // of one that was saved and then deleted there is nothing more to learn
    model.setProperty('/Products(3)/Name', 'Sold out');
    model.submitChanges();
    await platform.flush();
    model.remove('/Products(3)');
    await platform.flush();
    service.log.length = 0;
    const others = new Viewer(model.bindList('Products', context));
    await platform.flush();
    // Of seven rows six remain, and neither the earlier save nor the deletion makes the new list
    // ask the server.
    expect([others.names.length, service.log]).toEqual([6, []]);

    // the list of a form has to, so that its user can add some
    const reading: ListParameters = { custom: {}, countMode: 'None' };
    // An empty custom object is enough to make the list read for itself. Its answer has Axe alone,
    // and create then works where the list above refused it.
    const form = new Viewer(model.bindList('Products', context, [], [], reading));
    await platform.flush();
    form.binding.create({ Name: 'New' });
    expect(form.names).toEqual(['New', 'Axe']);
  });

  // Follows one collection through stages in which the rows that came with the category are no
  // longer enough. The scripted names differ between stages, so that the names shown tell which
  // source was used.
  it('reads its rows itself when it is refreshed, or after a read for side effects', async () => {
    const { service } = open();
    const row = (ID: number) =>
      service.entity(`Products(${ID})`, {
        ...Object.fromEntries(
          ['Price', 'Since', 'Opens', 'Size', 'CategoryID'].map((n) => [n, null]),
        ),
        ID,
        Name: NAMES[ID],
      });
    const category = (...ids: number[]) => ({
      d: service.entity('Categories(1)', { ID: 1, Name: '', Products: { results: ids.map(row) } }),
    });
    service.answers['GET Categories(1)'] = category(0);
    const model = new ODataModel(service.url, { defaultCountMode: 'None' });
    model.read('/Categories(1)', { urlParameters: { $expand: 'Products' } });
    await platform.flush();
    const context = model.getContext('/Categories(1)');
    const viewer = new Viewer(model.bindList('Products', context));
    expect(viewer.names).toEqual(['Axe']);

    // saved while no list shows it: the service may have worked out more than was sent
    viewer.binding.setContext(undefined);
    service.answers['MERGE Products(0)'] = { status: 204 };
    service.answers['GET Categories(1)/Products'] = { d: [{ ...row(0), Name: 'AXE' }] };
    // The save is answered with 204 and no data. The spelling AXE exists in the scripted list
    // answer alone, so seeing it proves that the list was read again.
    model.setProperty('/Products(0)/Name', 'axe');
    model.submitChanges();
    await platform.flush();
    viewer.binding.setContext(context);
    await platform.flush();
    expect(viewer.names).toEqual(['AXE']);

    // it has found the same rows, so that no other list needs to ask for them
    service.log.length = 0;
    const other = new Viewer(model.bindList('Products', context));
    await platform.flush();
    expect([other.names, service.log]).toEqual([['AXE'], []]);

    service.answers['GET Categories(1)/Products'] = { d: [row(0), row(1)] };
    viewer.binding.refresh();
    await platform.flush();
    // A forced update must not make the list fall back to the rows of the earlier expanded read.
    model.checkUpdate(true);
    expect(viewer.names).toEqual(['Axe', 'Bolt']);

    // The scripted category still has Axe alone, whereas the collection has Axe and Bolt. Both
    // have to be shown afterwards, and create must be possible, which it is not on rows taken from
    // the parent.
    await model.requestSideEffects(context, { urlParameters: { $expand: 'Products' } });
    await platform.flush();
    service.answers['POST Categories(1)/Products'] = { d: row(2) };
    viewer.binding.create({ Name: 'Cap' });
    model.submitChanges();
    await platform.flush();
    model.checkUpdate(true);
    expect(viewer.names).toEqual(['Cap', 'Axe', 'Bolt']);

    // each list has it when the user comes back
    service.answers['GET Categories(1)/Products'] = { d: [row(0), row(1), row(2)] };
    service.answers['GET Categories(2)'] = {
      d: service.entity('Categories(2)', { ID: 2, Name: '', Products: { results: [row(3)] } }),
    };
    model.read('/Categories(2)', { urlParameters: { $expand: 'Products' } });
    await platform.flush();
    for (const path of ['/Categories(2)', '/Categories(1)']) {
      // Both lists leave for the second category and return together. They must end with the
      // server's three rows in the server's order, without Cap standing in front as a created row.
      for (const { binding } of [viewer, other]) {
        binding.setContext(model.getContext(path));
      }
      await platform.flush();
    }
    expect([viewer.names, other.names]).toEqual(Array(2).fill(['Axe', 'Bolt', 'Cap']));
  });

  // Binding to a single entity is reported as an error, but not before the metadata tells what a
  // path leads to, hence the check after the flush. Collections reached through an entity are
  // accepted.
  it('must be one', async () => {
    const { service } = open();
    const log = vi.spyOn(Log, 'error').mockImplementation(() => {});
    const model = new ODataModel(service.url);
    const lists = [
      '/Products',
      '/Products(1)',
      '/Products(1)/Parts',
      '/Products(1)/Category',
      '/Best',
    ];
    for (const path of lists) {
      model.bindList(path).attachChange(() => {});
    }
    await platform.flush();

    expect(log.mock.calls.map(([message]) => message)).toEqual([
      'List Binding is not bound against a list for /Products(1)',
      'List Binding is not bound against a list for /Products(1)/Category',
    ]);
  });
});

describe('rows that are made here', () => {
  // Follows a new row through three states of isTransient: pending, then saved and still shown in
  // front (false), then an ordinary row of the list after a refresh (undefined). In the last state
  // it takes the server's place, here the end.
  it('stand first until the server has them in its place, and never twice', async () => {
    const { service, products } = open(NAMES.slice(0, 3));
    const { model, binding, viewer } = await show(service);
    const context = binding.create({ Name: 'New' });
    expect([viewer.names, binding.getLength()]).toEqual([['New', 'Axe', 'Bolt', 'Cap'], 4]);

    service.answers['POST Products'] = ({ data }) => {
      const product = service.entity('Products(9)', { ID: 9, ...data });
      product.__metadata = { uri: `${service.url}/Products(9)` };
      // Pushed into the array behind the scripted answers, so the next read returns it last. This
      // makes it possible for the row to appear twice if the binding did not tell the two apart.
      products.push(product);
      return { d: product };
    };
    model.submitChanges();
    await platform.flush();
    expect([context.isTransient(), viewer.names]).toEqual([false, ['New', 'Axe', 'Bolt', 'Cap']]);
    binding.getContexts(0, 100);
    binding._getLength();
    await platform.flush();
    // While the saved row stands apart from the others, it is excluded from the count by its key;
    // otherwise it would be added to a number that contains it already.
    expect(service.log.at(-1)).toBe('GET Products/$count?$filter=not(ID eq 9)');

    // The scripted count was fixed at 3 and has to be raised by hand before the refresh.
    service.answers['GET Products/$count'] = { body: '4' };
    binding.refresh();
    await platform.flush();
    expect(viewer.names).toEqual(['Axe', 'Bolt', 'Cap', 'New']);
    expect(context.isTransient()).toBeUndefined();
  });

  // Changing Axe and creating a row are submitted together, and the list is read again as part of
  // that. The new row then comes from the server, so it must stand there once and the length must
  // be 3, not 4. Axe keeps its name because the scripted product is not changed by the save.
  it('join the others when the list is read along with their creation', async () => {
    const { service, products } = open(NAMES.slice(0, 2));
    const { model, binding, viewer } = await show(service);
    binding.create({ Name: 'New' });
    model.setProperty('/Products(1)/Name', 'Ark');
    service.answers['MERGE Products(1)'] = { status: 204 };
    service.answers['POST Products'] = () => {
      products.push(service.entity('Products(9)', { ID: 9, Name: 'New' }));
      service.answers['GET Products/$count'] = { body: '3' };
      return { d: products[2] };
    };
    model.submitChanges();
    await platform.flush();

    expect(viewer.names).toEqual(['Axe', 'Bolt', 'New']);
    expect(binding.getLength()).toBe(3);
  });

  // The sorter is set while the creation is being answered, so the read that follows meets a row
  // that is just changing from new to saved. Without a count, a mistake of one in the length would
  // cost the list its last row.
  it('push no other out of a list that nobody counts, when it is sorted while they are saved', async () => {
    const { service, products } = open();
    const { model, binding, viewer } = await show(service, { countMode: 'None' });
    binding.create({ Name: 'Cog' }, true);
    service.answers['POST Products'] = () => {
      const cog = service.entity('Products(8)', { ID: 8, Name: 'Cog' });
      // Inserted between Cap and Drill, the place a sorting server would give it, as this service
      // does not sort.
      products.splice(3, 0, cog);
      binding.sort(new Sorter('Name'));
      return { d: cog };
    };
    model.submitChanges();
    await platform.flush();
    expect(viewer.names).toEqual([...NAMES, 'Cog'].sort());
    expect(binding.isLengthFinal()).toBe(true);
  });

  // The first creation decides that new rows stand at the end. The second argument then places a
  // row among the new ones: Y goes before X, Z after it.
  it('stand last where the first one does', async () => {
    const { service } = open(NAMES.slice(0, 2));
    const { binding, viewer } = await show(service);
    binding.create({ Name: 'X' }, true);
    binding.create({ Name: 'Y' }, false);
    binding.create({ Name: 'Z' }, true);
    expect(viewer.names).toEqual(['Axe', 'Bolt', 'Y', 'X', 'Z']);

    const parts = binding.oModel.bindList('Parts') as ODataListBinding;
    expect(() => parts.create()).toThrow('Binding is unresolved');
    const given = binding.create({ Name: 'given up' }, true);
    parts.setContext(given);
    // Resetting the new product takes away the parent of the parts. The list must then count as
    // unresolved, just as it did before it had a context.
    binding.oModel.resetChanges([given.getPath()], false, true);
    expect(() => parts.create()).toThrow('Binding is unresolved');
    const open2 = new ODataModel(service.url).bindList('/Products');
    // Nothing has been read here, so the place of the end is unknown and creating there is
    // refused.
    expect(() => open2.create({}, true)).toThrow('Must know the final length to create at the end');
    expect(() => binding.create({}, true, { other: 1 } as any)).toThrow(
      "Parameter 'other' is not supported",
    );
  });

  // The metadata is awaited first, so that starting the viewer begins the read at once. The new
  // row is shown alone until the others arrive, and then stands behind them.
  it('can be added at the end while the others are being read', async () => {
    const { service } = open(NAMES.slice(0, 2));
    const model = new ODataModel(service.url);
    await model.metadataLoaded();
    const viewer = new Viewer(model.bindList('/Products'));
    viewer.binding.create({ Name: 'X' }, true);
    // who sees nothing of it adds another one
    expect(viewer.names).toEqual(['X']);
    await platform.flush();
    expect(viewer.names).toEqual(['Axe', 'Bolt', 'X']);

    viewer.binding.refresh();
    // Comes directly after the refresh and before its answer. Both unsaved rows have to outlast
    // the reading, in the order in which they were made.
    viewer.binding.create({ Name: 'Y' }, true);
    await platform.flush();
    expect(viewer.names).toEqual(['Axe', 'Bolt', 'X', 'Y']);
  });

  // Here the row is added in the middle of a refresh whose two requests are answered separately.
  // It has to end up behind the others whichever part was still outstanding.
  it('can be added at the end also while the others are being counted', async () => {
    const { service } = open(NAMES.slice(0, 2));
    const { binding, viewer } = await show(service, {}, [], { useBatch: false });
    const network = new HeldNetwork((below) => below - 1);
    binding.refresh();
    await network.letThrough(2);
    binding.create({ Name: 'X' }, true);
    await network.finish();
    expect(viewer.names).toEqual(['Axe', 'Bolt', 'X']);
  });

  // Between the count and the rows the list knows that two rows exist but does not have them. The
  // new row must be in view in that gap too, and move behind the others when they come.
  it('are in view at the end also where the others have only been counted', async () => {
    const { service } = open(NAMES.slice(0, 2));
    const model = new ODataModel(service.url, { useBatch: false });
    await model.metadataLoaded();
    let next = 0;
    // The function reads the variable anew on each call, so reassigning next changes the choice
    // between the steps.
    const network = new HeldNetwork(() => next);
    const viewer = new Viewer(model.bindList('/Products'));
    await network.letThrough(1);
    next = 1;
    await network.letThrough(1);
    viewer.binding.create({ Name: 'X' }, true);
    // Keeps the names of this moment, since the viewer replaces its contexts when the rows arrive.
    const before = viewer.names;
    next = 0;
    await network.finish();
    expect([before, viewer.names]).toEqual([['X'], ['Axe', 'Bolt', 'X']]);
  });

  // An inactive row is left out of a submit until input activates it. The event can be prevented,
  // in which case the row stays inactive and the next input tries again, hence the second call.
  it('may wait for the first input', async () => {
    const { service } = open([]);
    const { model, binding, viewer } = await show(service);
    const context = binding.create({ ID: 5 }, false, { inactive: true });
    let isPrevented = true;
    const activate = vi.fn((event) => isPrevented && event.preventDefault());
    binding.attachEvent('createActivate', activate);
    context.setProperty('Name', 'A');
    expect([activate.mock.calls.length, context.isInactive()]).toEqual([1, true]);
    // With the activation prevented, this submit must send nothing to create the row.
    model.submitChanges();
    await platform.flush();
    expect(service.log.join()).not.toContain('POST');

    isPrevented = false;
    context.setProperty('Name', 'B');
    expect([activate.mock.calls.length, context.isInactive()]).toEqual([2, false]);
    expect(context.getProperty('@$zt5.context.isTransient')).toBe(true);
    service.answers['POST Products'] = { d: service.entity('Products(5)', { ID: 5, Name: 'B' }) };
    model.submitChanges();
    await platform.flush();
    expect(service.requests.at(-1)?.data).toMatchObject({ ID: 5, Name: 'B' });
    expect(viewer.names).toEqual(['B']);
  });

  // The answer to a creation does not contain the expanded category, so the product is read once
  // more with $expand to get Tools. For the part this would need a key that is not known, so no
  // request may name a single part.
  it('can be made without batches also where the rows are read with others', async () => {
    const { service } = open([]);
    const settings = { useBatch: false };
    const { model, binding, viewer } = await show(service, { expand: 'Category' }, [], settings);
    service.answers['POST Products'] = { d: service.entity('Products(5)', { ID: 5, Name: 'New' }) };
    const Category = service.entity('Categories(7)', { ID: 7, Name: 'Tools' });
    service.answers['GET Products(5)?$expand=Category'] = {
      d: service.entity('Products(5)', { ID: 5, Name: 'New', Category }),
    };
    service.answers['GET Products(5)/Parts'] = { d: { results: [] } };
    const context = binding.create({ ID: 5 });
    const partParameters = { expand: 'Whole', countMode: 'None' } as const;
    model.bindList('Parts', context, undefined, undefined, partParameters).create({ Text: 'a' });
    model.submitChanges();
    await platform.flush();
    expect([viewer.names, context.getProperty('Category/Name')]).toEqual([['New'], 'Tools']);
    // a part is made with its product, and nobody knows its key yet
    expect(service.log.filter((line) => line.includes('Parts('))).toEqual([]);
  });

  // A part below an unsaved product is sent inside the product's own request, without a request of
  // its own. The answer contains the part with its key, and the context in the list moves to that
  // path.
  it('go with the new entity above them', async () => {
    const { service } = open([]);
    const { model, binding } = await show(service);
    const product = binding.create({ ID: 5 });
    const parts = model.bindList('Parts', product);
    const viewer = new Viewer(parts);
    // An entity that is not on the server has no rows to be read there, so the length is known
    // without asking.
    expect(parts.isLengthFinal()).toBe(true);
    parts.create({ Text: 'a' });
    expect(viewer.contexts.map((context) => context.getProperty('Text'))).toEqual(['a']);

    const part = service.entity("Parts(Product=5,No='1')", { Product: 5, No: '1', Text: 'a' });
    service.answers['POST Products'] = {
      d: service.entity('Products(5)', { ID: 5, Parts: { results: [part] } }),
    };
    model.submitChanges();
    await platform.flush();
    expect(service.requests.at(-1)?.data.Parts).toEqual([{ Text: 'a' }]);
    expect(viewer.contexts.map((context) => context.getPath())).toEqual([
      "/Parts(Product=5,No='1')",
    ]);

    // who comes back to it later can add more
    parts.setContext(null);
    service.answers['GET Products'] = { d: { results: [service.entity('Products(5)')] } };
    // The count is needed for what follows: a row can be created at the end once the length is
    // final.
    service.answers['GET Products(5)/Parts/$count'] = { body: '1' };
    service.answers['GET Products(5)/Parts'] = { d: { results: [part] } };
    binding.refresh();
    await platform.flush();
    parts.setContext(binding.getContexts()[0]);
    await platform.flush();
    parts.create({ Text: 'b' }, true);
    expect(viewer.contexts.map((context) => context.getProperty('Text'))).toEqual(['a', 'b']);
  });

  // The count of 1 belongs to the old product and arrives after the list has moved to a new one.
  // Applied there, it would promise a row that does not exist, and the new part would stand behind
  // a gap.
  it('are in view below a new entity also where the count of the former one comes late', async () => {
    const { service } = open(NAMES.slice(0, 1));
    const { model, binding } = await show(service, {}, [], { useBatch: false });
    const part = service.entity("Parts(Product=1,No='1')", { Product: 1, No: '1', Text: 'old' });
    service.answers['GET Products(1)/Parts'] = { d: { results: [part] } };
    service.answers['GET Products(1)/Parts/$count'] = { body: '1' };
    const network = new HeldNetwork((below) => below - 1);
    const viewer = new Viewer(model.bindList('Parts', model.getContext('/Products(1)')));
    const texts = () => viewer.contexts.map((context) => context.getProperty('Text'));
    await network.letThrough(2);
    expect(texts()).toEqual(['old']);

    viewer.binding.setContext(binding.create({ Name: 'New' }));
    await network.finish();
    viewer.binding.create({ Text: 'new' }, true);
    expect(texts()).toEqual(['new']);
  });

  // Deleting the product empties the list of its parts, including one that was created in it. No
  // request for the parts may follow, as their collection is gone with the product.
  it.each<ListParameters>([{}, { operationMode: 'Client' }])(
    'go with the entity above them when that is deleted: %o',
    async (parameters) => {
      const { service } = open(NAMES.slice(0, 1));
      const { model } = await show(service);
      const product = model.getContext('/Products(1)');
      const parts = model.bindList('Parts', product, undefined, undefined, parameters);
      const viewer = new Viewer(parts);
      const part = service.entity("Parts(Product=1,No='1')", { Product: 1, No: '1', Text: 'a' });
      service.answers['GET Products(1)/Parts'] = { d: { results: [] } };
      service.answers['GET Products(1)/Parts/$count'] = { body: '0' };
      service.answers['POST Products(1)/Parts'] = { d: part };
      await platform.flush();
      parts.create({ Text: 'a' });
      model.submitChanges();
      await platform.flush();
      expect(viewer.contexts.map(String)).toEqual(["/Parts(Product=1,No='1')"]);

      product.delete();
      model.submitChanges();
      await platform.flush();
      expect([viewer.contexts.length, parts.getLength()]).toEqual([0, 0]);
      // Cuts the log at the deletion, because the earlier entries rightly contain reads and the
      // creation of the part.
      const later = service.log.slice(service.log.indexOf('DELETE Products(1)'));
      expect(later.filter((line) => line.includes('Parts'))).toEqual([]);
    },
  );

  // The answer confirms the product without its parts, whose keys therefore remain unknown. The
  // list has to read them, and the rows are then ordinary ones: isTransient gives undefined, not
  // false.
  it('are read again where the answer about the entity above leaves them out', async () => {
    const { service } = open([]);
    const { model, binding } = await show(service);
    const product = binding.create({ ID: 5 });
    const parts = model.bindList('Parts', product, undefined, undefined, { countMode: 'None' });
    const viewer = new Viewer(parts);
    const texts = ['a', 'b', 'c'];
    for (const Text of texts) {
      parts.create({ Text }, true);
    }
    service.answers['POST Products'] = ({ data }) => {
      const results = data.Parts.map(({ Text }: any, index: number) =>
        service.entity(`Parts(Product=5,No='${index}')`, { Text }),
      );
      // Scripted from the data of the creation, so the parts exist on the server from that moment
      // on and in the order in which they were sent.
      service.answers['GET Products(5)/Parts'] = { d: { results } };
      return { d: service.entity('Products(5)', { ID: 5 }) };
    };
    model.submitChanges();
    await platform.flush();
    expect(viewer.contexts.map((context) => context.getProperty('Text'))).toEqual(texts);
    expect(viewer.contexts.map((context) => context.isTransient())).toEqual(
      texts.map(() => undefined),
    );
  });

  // The product is saved but the read of its parts fails with 503, which leaves the list empty.
  // The next submit has to make up for this, even if there is nothing new to send.
  it.each([
    ['nothing', [], ['a']],
    ['a further one', ['b'], ['a', 'b']],
  ])('come back with a save of %s where they could not be read', async (_title, added, texts) => {
    const { service } = open([]);
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    const { model, binding } = await show(service);
    const parts = model.bindList('Parts', binding.create({ ID: 5 }));
    const viewer = new Viewer(parts);
    const shown = () => viewer.contexts.map((context) => context.getProperty('Text'));
    const toPart = (Text: string) => service.entity(`Parts(Product=5,No='${Text}')`, { Text });
    parts.create({ Text: 'a' });
    service.answers['POST Products'] = { d: service.entity('Products(5)', { ID: 5 }) };
    service.answers['GET Products(5)/Parts'] = { status: 503 };
    model.submitChanges();
    await platform.flush();
    expect(shown()).toEqual([]);

    service.answers['POST Products(5)/Parts'] = { d: toPart('b') };
    service.answers['GET Products(5)/Parts'] = { d: { results: texts.map(toPart) } };
    // Runs not at all in the first case, so that submitChanges is called with no new part.
    for (const Text of added) {
      parts.create({ Text }, true);
    }
    model.submitChanges();
    await platform.flush();
    expect(shown()).toEqual(texts);
  });
});

// The expand path leads through the category to products, so the list of products may be out of
// date as well. It is read again, and the returned promise names the lists concerned.
it('reads again what has changed on the server with another entity', async () => {
  const { service } = open();
  const { model, viewer } = await show(service, {}, [0, 1]);
  service.log.length = 0;
  service.answers['GET Products(1)'] = { d: service.entity('Products(1)', { ID: 1, Name: 'Ark' }) };
  const context = viewer.contexts[0];
  const lists = await model.requestSideEffects(context, {
    urlParameters: { $expand: 'Parts,Category/Products' },
  });

  expect(lists).toEqual([viewer.binding]);
  expect(service.log).toContain('GET Products(1)?$expand=Parts,Category/Products');
  // The wrong parameter is reported by a direct throw and not by a rejected promise, which is why
  // the call is wrapped in a function and not awaited.
  expect(() => model.requestSideEffects(context, { other: 1 } as any)).toThrow(
    "Parameter 'other' is not supported",
  );
});

// The result has three forms: null without messages, Filter.NONE when the messages belong to
// unsaved rows alone, and otherwise a filter by key. Messages count for their row whether they
// point to a property or to the row itself.
it('finds the rows that have messages', async () => {
  const { service } = open();
  const { model, binding } = await show(service);
  const say = (fullTarget: string) =>
    model.fireMessageChange({
      newMessages: [
        new Message({ message: 'x', target: fullTarget, fullTarget, processor: model }),
      ],
    });
  expect(await binding.requestFilterForMessages()).toBeNull();
  // The row is made for this message and has no key on the server, so no filter sent there could
  // find it. It also adds nothing to the filter expected further down.
  say(`${binding.create({}).getPath()}/Name`);
  expect(await binding.requestFilterForMessages()).toBe(Filter.NONE);
  say('/Products(2)/Name');
  say('/Products(3)');
  const filter = await binding.requestFilterForMessages();
  expect(filter?.getFilters()?.map((one) => [one.getPath(), one.getValue1()])).toEqual([
    ['ID', 2],
    ['ID', 3],
  ]);
  // Commas and equals signs inside quotes belong to the value, so splitting the predicate at each
  // of them would break it. The doubled quote stands for a single one, and the number is returned
  // as a number.
  expect(binding._getFilterForPredicate("(Product=1,No='a,b=c''d')").getFilters()).toMatchObject([
    { sPath: 'Product', oValue1: 1 },
    { sPath: 'No', oValue1: "a,b=c'd" },
  ]);
});
