/*
 * Checks helpers of the mobile library one by one, and then its suggestions as a whole. The first
 * half calls the types, the background tag and the URL helper directly and looks at the value, the
 * DOM or the spies. The second half goes through suggest, which builds metadata with a value list,
 * scripts the answers of a service, binds an input to an address and asks for suggestions; the
 * tests then read the last request or the rows of the input. A fresh page comes before each test,
 * and spies are taken off after it.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import Log from '../../../src/kaw/base/Log.ts';
import type { ColumnListItem } from '../../../src/kaw/m/ColumnListItem.ts';
import { Input } from '../../../src/kaw/m/Input.ts';
import type { Label } from '../../../src/kaw/m/Label.ts';
import library from '../../../src/kaw/m/library.ts';
import { DataType } from '../../../src/kaw/ui/base/DataType.ts';
import { Control } from '../../../src/kaw/ui/core/Control.ts';
import type { RendererInterface } from '../../../src/kaw/ui/core/rendering/RendererInterface.ts';
import { ODataModel } from '../../../src/kaw/ui/model/odata/v2/ODataModel.ts';
import { platform } from '../../support/platform.ts';
import { ScriptedService } from '../../support/ScriptedService.ts';
import { byId, show, startPage } from '../../support/testControls.ts';

beforeEach(startPage);
afterEach(() => vi.restoreAllMocks());

describe('the mobile library', () => {
  // Each row has a value that fits and one that does not. An unknown type name gives undefined for
  // both, which fails as well.
  it.each([
    ['kaw.m.table.columnmenu.Category', 'Sort', 'sort'],
    ['kaw.m.upload.UploaderHttpRequestMethod', 'PUT', 'Put'],
    ['kaw.m.IllustratedMessageType', 'kawIllus-NoMail_v1', 'NoData'],
    ['kaw.m.ValueCSSColor', 'Good', 'red; top: 0'],
    ['kaw.m.ValueCSSColor', 'kawUiChartBackgroundColor', 'Best'],
  ])('has the type %s, which takes %s but not %s', (name, valid, invalid) => {
    expect([valid, invalid].map((value) => DataType.getType(name)?.isValid(value))).toEqual([
      true,
      false,
    ]);
  });

  // 0 must be written although it is falsy, 1 leaves the style empty, and 1.5 is cut down to 1.
  it.each([
    [0, '0'],
    [1, ''],
    [1.5, '1'],
  ])('writes a background with the opacity %d as %j', async (opacity, expected) => {
    const render = (rm: RendererInterface, control: Control) => {
      rm.openStart('div', control).openEnd();
      library.BackgroundHelper.renderBackgroundImageTag(
        rm,
        control,
        ['a', 'b'],
        'x.png',
        false,
        opacity,
      );
      rm.close('div');
    };
    // Each case extends Control under a name of its own; the factor ten turns 1.5 into 15 and so
    // keeps a dot out of the name.
    const Backed = Control.extend(`test.Backed${opacity * 10}`, {
      renderer: { apiVersion: 2, render },
    });
    await show(new Backed('c'));
    expect([byId('c-BG').style.opacity, byId('c-BG').className]).toEqual([
      expected,
      'a b kawUiGlobalBackgroundImage',
    ]);
  });

  it('starts e-mails whose fields cannot add others, and opens no script', () => {
    const error = vi.spyOn(Log, 'error').mockImplementation(() => {});
    const open = vi.spyOn(window, 'open').mockReturnValue(null);
    // The "?" and "=" of the address and the "&" of the body come out as %3F, %3D and %26, so they
    // stay text and start no cc or bcc field. Half a surrogate pair, on which encodeURIComponent
    // would throw, becomes the replacement character %EF%BF%BD.
    expect(library.URLHelper.normalizeEmail('a@b.example?cc=c', null, 'x&bcc=d\ud83d')).toBe(
      'mailto:a@b.example%3Fcc%3Dc?body=x%26bcc%3Dd%EF%BF%BD',
    );
    library.URLHelper.redirect('javascript:run()', true);
    library.URLHelper.redirect('https://example.org/', true);
    // The script URL leaves one error in the log and no call of window.open; the https URL is the
    // one call.
    expect([open.mock.calls.map(([url]) => url), error.mock.calls.length]).toEqual([
      ['https://example.org/'],
      1,
    ]);
  });
});

describe('suggestions from a value list', () => {
  const parameter = (local: string, own: string) => `
    <Record Type="Common.ValueListParameterInOut">
      <PropertyValue Property="LocalDataProperty" PropertyPath="${local}"/>
      <PropertyValue Property="ValueListProperty" String="${own}"/>
    </Record>`;
  // Country stands before City in the list of parameters, so the column of the field's own value
  // is not the first one named. The name of the third column is up to the test.
  const metadata = (isSearchable: boolean, last: string) => `
    <Edmx Version="1.0"><DataServices><Schema Namespace="shop">
      <EntityType Name="Address"><Key><PropertyRef Name="ID"/></Key>
        <Property Name="ID" Type="Edm.Int32"/><Property Name="City" Type="Edm.String"/>
      </EntityType>
      <EntityType Name="City"><Key><PropertyRef Name="Name"/></Key>
        <Property Name="Name" Type="Edm.String"/><Property Name="Land" Type="Edm.String"/>
      </EntityType>
      <EntityContainer Name="Container">
        <EntitySet Name="Addresses" EntityType="shop.Address"/>
        <EntitySet Name="Cities" EntityType="shop.City"/>
      </EntityContainer>
      <Annotations Target="shop.Address/City"><Annotation Term="Common.ValueList"><Record>
        <PropertyValue Property="CollectionPath" String="Cities"/>
        <PropertyValue Property="SearchSupported" Bool="${isSearchable}"/>
        <PropertyValue Property="Parameters"><Collection>
          ${parameter('Country', 'Land')}${parameter('City', 'Name')}${parameter('Region', last)}
        </Collection></PropertyValue>
      </Record></Annotation></Annotations>
    </Schema></DataServices></Edmx>`;

  /** Answers what the service was asked for. */
  async function suggest(
    isSearchable: boolean,
    cityCount = 0,
    showsValueHelp = true,
    last = 'Area',
    model?: string,
  ) {
    const service = new ScriptedService(metadata(isSearchable, last));
    const address = { ID: 1, City: '', Country: 'DE', Region: '' };
    const cities = Array.from({ length: cityCount }, (_none, index) =>
      service.entity(`Cities('${index}')`, { Name: `Berlin ${index}`, Land: 'DE' }),
    );
    // The count tells of all cities, but the rows end at ten, as they would with $top=10.
    service.answers = {
      'GET Addresses(1)': { d: service.entity('Addresses(1)', address) },
      'GET Cities/$count': { body: String(cityCount) },
      'GET Cities': { d: { results: cities.slice(0, 10) } },
    };
    const input = new Input({
      value: { path: 'City', model },
    })
      .setModel(new ODataModel(service.url), model)
      .bindObject({ path: '/Addresses(1)', model })
      .setShowTableSuggestionValueHelp(showsValueHelp);
    // The address has to be there first: its Country "DE" goes into the filter on Land.
    await platform.flush();
    library.InputODataSuggestProvider.suggest(
      { getSource: () => input, getParameter: () => 'Ber' },
      true,
      true,
      10,
    );
    // Gives the request for the cities time to be answered, so that rows and log are complete.
    await platform.flush();
    return { input, asked: service.log.at(-1) };
  }

  // With search, the typed "Ber" goes into the search parameter; without it, into a filter on
  // Name. The empty Region adds no condition in either case.
  it.each([
    [true, "$filter=startswith(Land,'DE')&search=Ber&search-focus=Name"],
    [false, "$filter=startswith(Name,'Ber') and startswith(Land,'DE')"],
  ])('are searched for where the service can: %s', async (isSearchable, query) => {
    const { asked } = await suggest(isSearchable);
    expect(asked).toBe(`GET Cities?$skip=0&$top=10&${query}&$select=Name,Land,Area`);
  });

  it('come from the service of the value, which can be one of several', async () => {
    const { input } = await suggest(true, 1, true, 'Area', 'shop');
    const [row] = input.getSuggestionRows() as ColumnListItem[];
    // Name is the first cell, though the metadata names Land before it.
    const [name] = row!.getCells();
    expect((name as Label).getText()).toBe('Berlin 0');
  });

  it('give the field its own value, also where the list names another one first', async () => {
    // One city is enough: its Land is "DE", so a value taken from the wrong column would show at
    // once.
    const { input } = await suggest(true, 1);
    input.setSelectedRow(input.getSuggestionRows()[0]!);
    expect(input.getValue()).toBe('Berlin 0');
  });

  // The text looks like an expression binding. It has to come out as it is, and not as 42.
  it('have the names of the service above them, which run nothing', async () => {
    const { input } = await suggest(true, 0, true, '{= 6 * 7 }');
    const names = input.getSuggestionColumns().map((column) => column.getHeader());
    expect(names.map((name) => (name as Label).getText())).toEqual(['Name', 'Land', '{= 6 * 7 }']);
  });

  // The limit is ten rows: 10 cities fit, 11 do not, and with none the help is offered, too.
  it.each([
    [0, true],
    [10, false],
    [11, true],
  ])('offer the value help for %i rows: %s', async (count, offers) => {
    // The input starts with the opposite setting, so the suggestions have to change it for the
    // test to pass.
    const { input } = await suggest(true, count, !offers);
    expect(input.getShowTableSuggestionValueHelp()).toBe(offers);
    expect(input.getSuggestionRows()).toHaveLength(Math.min(count, 10));
  });
});
