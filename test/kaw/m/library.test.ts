import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import Log from '../../../src/kaw/base/Log.ts';
import { Input } from '../../../src/kaw/m/Input.ts';
import library from '../../../src/kaw/m/library.ts';
import { DataType } from '../../../src/kaw/ui/base/DataType.ts';
import { Control } from '../../../src/kaw/ui/core/Control.ts';
import type { RendererInterface } from '../../../src/kaw/ui/core/rendering/RendererInterface.ts';
import type { Filter } from '../../../src/kaw/ui/model/Filter.ts';
import { JSONModel } from '../../../src/kaw/ui/model/json/JSONModel.ts';
import { byId, show, startPage } from '../../support/testControls.ts';

beforeEach(startPage);
afterEach(() => vi.restoreAllMocks());

describe('the mobile library', () => {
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
    expect(library.URLHelper.normalizeEmail('a@b.example?cc=c', null, 'x&bcc=d')).toBe(
      'mailto:a@b.example%3Fcc%3Dc?body=x%26bcc%3Dd',
    );
    library.URLHelper.redirect('javascript:run()', true);
    library.URLHelper.redirect('https://example.org/', true);
    expect([open.mock.calls.map(([url]) => url), error.mock.calls.length]).toEqual([
      ['https://example.org/'],
      1,
    ]);
  });
});

describe('suggestions from a value list', () => {
  interface SuggestionBinding {
    filters: Filter[];
    parameters: { custom?: object };
    events: { dataReceived(): void };
  }

  function suggest(isSearchable: boolean, cityCount = 0) {
    const parameter = (local: string, own: string) => ({
      RecordType: 'Common.ValueListParameterInOut',
      LocalDataProperty: { PropertyPath: local },
      ValueListProperty: { String: own },
    });
    const annotation = {
      CollectionPath: { String: 'Cities' },
      SearchSupported: { Bool: String(isSearchable) },
      Parameters: [
        parameter('City', 'Name'),
        parameter('Country', 'Land'),
        parameter('Region', 'Area'),
      ],
    };
    const model = Object.assign(
      new JSONModel({
        address: { City: '', Country: 'DE', Region: '' },
        Cities: Array(cityCount).fill({ Name: 'Berlin', Land: 'DE' }),
      }),
      {
        oMetadata: { _getEntityTypeByPath: () => ({ namespace: 'shop', name: 'Address' }) },
        getServiceAnnotations: () => ({
          propertyAnnotations: { 'shop.Address': { City: { 'Common.ValueList': annotation } } },
        }),
      },
    );
    const input = new Input({
      value: '{City}',
      models: model,
      objectBindings: { path: '/address' },
    });
    const bind = vi.spyOn(input, 'bindAggregation');
    library.InputODataSuggestProvider.suggest(
      { getSource: () => input, getParameter: () => 'Ber' },
      true,
      true,
      10,
    );
    return { input, binding: bind.mock.calls[0][1] as SuggestionBinding };
  }

  it.each([
    [true, ['Land DE'], { search: 'Ber', 'search-focus': 'Name' }],
    [false, ['Name Ber', 'Land DE'], undefined],
  ])('are searched for where the service can: %s', (isSearchable, filters, custom) => {
    const { binding } = suggest(isSearchable);
    expect(binding).toMatchObject({
      path: '/Cities',
      length: 10,
      parameters: { select: 'Name,Land,Area' },
    });
    expect(binding.filters.map((filter: Filter) => `${filter.sPath} ${filter.oValue1}`)).toEqual(
      filters,
    );
    expect(binding.parameters.custom).toEqual(custom);
  });

  it.each([
    [0, true],
    [10, false],
    [11, true],
  ])('offer the value help for %i rows: %s', (count, offers) => {
    const { input, binding } = suggest(true, count);
    input.setShowTableSuggestionValueHelp(!offers);
    binding.events.dataReceived();
    expect(input.getShowTableSuggestionValueHelp()).toBe(offers);
    expect(input.getSuggestionRows()).toHaveLength(Math.min(count, 10));
  });
});
