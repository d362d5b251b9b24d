/** A partner's service that is reached through the page's own server, beside the page's other services. */
import { afterEach, expect, it, vi } from 'vitest';
import Log from '../../../../../src/kaw/base/Log.ts';
import { CustomListItem } from '../../../../../src/kaw/m/CustomListItem.ts';
import { Input } from '../../../../../src/kaw/m/Input.ts';
import { List } from '../../../../../src/kaw/m/List.ts';
import { ODataModel as V2Model } from '../../../../../src/kaw/ui/model/odata/v2/ODataModel.ts';
import { ODataModel as V4Model } from '../../../../../src/kaw/ui/model/odata/v4/ODataModel.ts';
import noteMetadata, { type Version } from '../../../../../tools/steady/noteMetadata.ts';
import { key, type } from '../../../../support/gestures.ts';
import { platform } from '../../../../support/platform.ts';

const SERVICE = 'https://agency.example/partner/odata/';
/** Browsers read these as slashes. */
const BOOKING = '\\..\\..\\..\\api\\bookings\\7;';
/** As a key it is encoded, and some servers decode it before they follow the "..". */
const ID = 'x/../../../api/bookings/7;';

let list: List | undefined;
afterEach(() => list?.destroy());

async function change(version: Version, row: object): Promise<string[]> {
  const { network } = platform;
  const headers = { 'odata-version': '4.0' };
  const rows = [{ ID: 'n1', Text: 'Note', ...row }];
  const json = version === 'v2' ? { d: { results: rows } } : { value: rows };
  network.answer(`${SERVICE}$metadata`, {
    headers: { 'content-type': 'application/xml' },
    body: noteMetadata[version],
  });
  network.answerAll({
    [`${SERVICE}Notes`]: { headers, json },
    [`${version === 'v2' ? 'POST' : 'PATCH'} ${SERVICE}Notes('n1')`]: { status: 204, headers },
  });
  network.requests.length = 0;

  const model =
    version === 'v2'
      ? new V2Model(SERVICE, { useBatch: false, defaultBindingMode: 'TwoWay' })
      : new V4Model({ serviceUrl: SERVICE, groupId: '$direct', autoExpandSelect: true });
  const template = new CustomListItem({ content: new Input({ value: '{Text}' }) });
  list = new List({ models: model, items: { path: '/Notes', template } });
  list.placeAt('content');
  await platform.flush();

  list.getDomRef()!.querySelector('input')!.focus();
  type('changed');
  key('ENTER');
  if (model instanceof V2Model) {
    model.submitChanges();
  }
  await platform.flush();
  return network.requests
    .filter(({ method }) => !['GET', 'HEAD'].includes(method))
    .map(({ method, url }) => `${method} ${new URL(url).pathname}`);
}

const metadata = { uri: `${SERVICE}Notes('n1')`, type: 'notes.Note' };

it.each<[string, Version, object, object]>([
  ['key', 'v2', { __metadata: metadata }, { __metadata: { ...metadata, uri: `/x${BOOKING}(1)` } }],
  [
    'place for new entities',
    'v2',
    { __metadata: metadata },
    { __metadata: { ...metadata, created: { path: '/../../api/bookings' } } },
  ],
  [
    'place for new entities, as some servers read it,',
    'v2',
    { __metadata: metadata },
    { __metadata: { ...metadata, created: { path: '/%2E.;/..;a=1/api/bookings' } } },
  ],
  ['key', 'v4', {}, { ID: undefined, '@$zt5._': { predicate: `(${BOOKING})` } }],
  [
    'encoded key',
    'v2',
    { __metadata: metadata },
    { __metadata: { ...metadata, uri: `${SERVICE}Notes('${encodeURIComponent(ID)}')` } },
  ],
  ['encoded key', 'v4', {}, { ID }],
  ['encoded key, as some servers read it,', 'v4', {}, { ID: ID.replaceAll('..', '..;') }],
])('gets no change out of there by the %s of an entity (%s)', async (_name, version, row, lie) => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  expect(await change(version, row)).toEqual([
    `${version === 'v2' ? 'POST' : 'PATCH'} /partner/odata/Notes('n1')`,
  ]);
  expect(await change(version, lie)).toEqual([]);
});

it("can be the root of the page's server", async () => {
  vi.spyOn(document, 'baseURI', 'get').mockReturnValue('https://cards.example/app/index.html');
  platform.network.answerAll({
    'https://cards.example/$metadata': { body: noteMetadata.v2 },
    'https://cards.example/Notes': { json: { d: { results: [] } } },
  });
  const success = vi.fn();
  new V2Model('/', { useBatch: false }).read('/Notes', { success });
  await platform.flush();
  expect(success).toHaveBeenCalledOnce();
});
