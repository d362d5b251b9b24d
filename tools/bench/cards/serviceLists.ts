/** Lists whose rows an OData service has, in either version. */
import type { NativeApp } from '../../NativeApp.ts';
import { type Side, timed } from './compare.ts';
import { createArea, toOwn } from './page.ts';
import { expectRows, expectTexts, rowSource } from './rows.ts';

const SERVICE = 'https://service.example/';
const SCHEMA = `
  <Schema Namespace="bench" xmlns="http://docs.oasis-open.org/odata/ns/edm">
    <EntityType Name="Row">
      <Key><PropertyRef Name="ID"/></Key>
      <Property Name="ID" Type="Edm.Int32" Nullable="false"/>
      <Property Name="name" Type="Edm.String"/>
      <Property Name="value" Type="Edm.String"/>
    </EntityType>
    <EntityContainer Name="Container"><EntitySet Name="Rows" EntityType="bench.Row"/></EntityContainer>
  </Schema>`;

/** What differs between the versions. */
const VERSIONS = {
  v2: {
    odataVersion: '2.0',
    edmx: 'Version="1.0" xmlns:edmx="http://schemas.microsoft.com/ado/2007/06/edmx"',
    settings: { useBatch: false, defaultCountMode: 'None', defaultBindingMode: 'TwoWay' },
    // Version 2 wraps the rows as `{ d: { results: [...] } }`, version 4 as `{ value: [...] }`;
    // openPage picks the wrapper along with the settings.
    toAnswer: (results: object[]) => ({ d: { results } }),
  },
  v4: {
    odataVersion: '4.0',
    edmx: 'Version="4.0" xmlns:edmx="http://docs.oasis-open.org/odata/ns/edmx"',
    settings: { groupId: '$direct', operationMode: 'Server' },
    toAnswer: (value: object[]) => ({ value }),
  },
} as const;
type Version = keyof typeof VERSIONS;

/** A new list takes the place of the former: from there to its rows in the document. */
export const serviceList =
  (version: Version) =>
  (app: NativeApp, length: number): Side => {
    // Opened once for each side, so model, metadata and template outlive the rounds, and only the
    // list is made anew.
    const page = openPage(app, version, length);

    return async () => {
      // The service gets its new rows before the clock starts; what follows times the list alone.
      const rows = page.nextRows();
      // Passed without its object, which works because `showList` reads closure variables and
      // never `this`.
      const [time] = await timed(page.showList);
      expectRows(page.area.textContent, rows);
      return time;
    };
  };

/** The user changes the title of one row: from there to the end of the rendering. */
export const changedRow =
  (version: Version) =>
  (app: NativeApp, length: number): Side => {
    const page = openPage(app, version, length);
    // The rows must be there before the list asks for them. This list is shown once, outside the
    // measured time, and every round awaits the same promise.
    page.nextRows();
    const shown = page.showList();
    let round = 0;

    return async () => {
      // The middle row, 10 of 20. openPage answers a PATCH for just this index, so the two have to
      // change together.
      const row = (await shown).getItems()[length >> 1];
      // A title never used before, so that each round is a real change and the check can't find
      // the text of the round before.
      const title = `Changed ${++round}`;

      const [time] = await timed(() => {
        row.setProperty('title', title);
        return app.platform.flush();
      });
      expectTexts(page.area.textContent, [title]);
      return time;
    };
  };

/** A service with so many rows, and a place for a list of them. */
function openPage(app: NativeApp, version: Version, length: number) {
  const { odataVersion, edmx, settings, toAnswer } = VERSIONS[version];
  const { network, window } = app.platform;
  const { requireSync }: typeof kaw.ui = window.kaw.ui;
  const List = requireSync('kaw/m/List');
  const StandardListItem = requireSync('kaw/m/StandardListItem');
  const ODataModel = requireSync(`kaw/ui/model/odata/${version}/ODataModel`);

  // Version and length are part of the path, such as `v4-20/`, so that sides which differ in
  // either don't overwrite each other's answers.
  const serviceUrl = `${SERVICE}${version}-${length}/`;
  const metadata = `<edmx:Edmx ${edmx}><edmx:DataServices>${SCHEMA}</edmx:DataServices></edmx:Edmx>`;
  network.answer(`${serviceUrl}$metadata`, metadata);
  network.answer(`PATCH ${serviceUrl}Rows(${length >> 1})`, { status: 204 });

  const model = new ODataModel(toOwn(app, { ...settings, serviceUrl }));
  const template = new StandardListItem(toOwn(app, { title: '{name}', description: '{value}' }));
  const area = createArea(app);
  const nextRows = rowSource(length);
  // An empty list for the first `showList` to destroy.
  let list = new List();
  // The limit follows the length, since expectRows throws as soon as one row is absent.
  model.setSizeLimit(length);

  return {
    area,

    /** Changes what the service answers. */
    nextRows() {
      const rows = nextRows();
      // The key is the row's index, which makes `Rows(10)` the item at place 10. The value turns
      // into a string because the schema declares it as `Edm.String`.
      const entities = rows.map(({ name, value }, ID) => ({
        __metadata: { uri: `Rows(${ID})`, type: 'bench.Row' },
        ...{ ID, name, value: String(value) },
      }));
      network.answer(`${serviceUrl}Rows`, {
        headers: { 'Content-Type': 'application/json', 'OData-Version': odataVersion },
        body: JSON.stringify(toAnswer(entities)),
      });
      return rows;
    },

    async showList() {
      // Removing the former list counts as part of the measured time.
      list.destroy();
      // The template is shareable so that it survives the list's destruction; the next list binds
      // the same one.
      list = new List()
        .bindItems({ path: '/Rows', template, templateShareable: true })
        .setModel(model)
        .placeAt(area);
      await app.platform.flush();
      return list;
    },
  };
}
