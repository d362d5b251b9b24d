/*
 * Checks how a change of language or formats reaches the document, models, bindings, elements and
 * UI areas. The fake objects add an entry to the shared list calls when they are told, so its
 * order is the order of the notifications. Before each test the fakes are registered again, as a
 * test may have registered others.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import Formatting from '../../../../../src/kaw/base/i18n/Formatting.ts';
import Localization from '../../../../../src/kaw/base/i18n/Localization.ts';
import Log from '../../../../../src/kaw/base/Log.ts';
import { BaseObject } from '../../../../../src/kaw/ui/base/BaseObject.ts';
import _LocalizationHelper from '../../../../../src/kaw/ui/core/util/_LocalizationHelper.ts';
import { documentChanges } from '../../../../support/documentChanges.ts';

const calls: string[] = [];
const log = (entry: string) => () => calls.push(entry);
const root = document.documentElement;

/** Stands for an element or a UI area; both have more than the helper may know. */
function create(className: string, members: object): object {
  const Class = BaseObject.extend(`test.${className}`, {});
  return Object.assign(new Class(), { isA: (name: string) => name === className }, members);
}

/**
 * One model has no handler and one part has no type; both must be passed over. The binding items
 * has no parts, so its handler must not run, and its entry 'never' would break the exact list
 * below.
 */
const element = create('kaw.ui.core.Element', {
  oModels: { undefined: { _handleLocalizationChange: log('model') }, plain: {} },
  mBindingInfos: {
    text: {
      parts: [{}, { type: { _handleLocalizationChange: log('type of a part') } }],
      type: { _handleLocalizationChange: log('type') },
      aBindings: [{ getType: () => ({ _handleLocalizationChange: log('type by the model') }) }],
      modelChangeHandler: log('binding'),
    },
    items: { modelChangeHandler: log('never') },
  },
  _handleEvent: ({ type, changes, _bNoReturnValue }: any) =>
    calls.push(`${type} ${Object.keys(changes)} ${_bNoReturnValue}`),
});
const area = create('kaw.ui.core.UIArea', {
  oModels: { area: { _handleLocalizationChange: log('area model') } },
  invalidate: log('area'),
});

_LocalizationHelper.init();

beforeEach(() => {
  _LocalizationHelper.registerForUpdate('Elements', () => ({ element }) as any);
  _LocalizationHelper.registerForUpdate('UIAreas', () => ({ area }) as any);
  Localization.setLanguage('en-US');
  // Emptied last, because setting the language above can add entries itself.
  calls.length = 0;
});

it('tells the document, then all models, then the bindings and elements', () => {
  expect([root.dir, root.lang]).toEqual(['ltr', 'en-US']);

  // Hebrew is written from right to left, so this one call changes both language and rtl, which
  // the elements hear of in a single event.
  Localization.setLanguage('he');
  expect([root.dir, root.lang]).toEqual(['rtl', 'he']);
  // The models of elements and areas all come before the first binding, so bindings are updated
  // from models that know the new settings.
  expect(calls).toEqual([
    'model',
    'area model',
    'type of a part',
    'type',
    'type by the model',
    'binding',
    'localizationChanged language,rtl true',
    'area',
  ]);
});

it('leaves the document alone when only the formats change', async () => {
  const invalidate = vi.spyOn(area as any, 'invalidate');
  const change = () => Formatting.setCalendarWeekNumbering('ISO_8601');

  expect(await documentChanges(change)).toEqual([]);
  expect(invalidate).not.toHaveBeenCalled();
  expect(calls).toContain('localizationChanged calendarWeekNumbering true');
});

it('leaves nobody in the old language because somebody else fails', () => {
  const error = vi.spyOn(Log, 'error').mockImplementation(() => {});
  const fail = () => {
    throw new Error('no');
  };
  // It fails in its model, its binding and its event handler, which makes the three logged errors.
  // It is registered ahead of element, so the entries of element show that the work went on.
  const failing = create('kaw.ui.core.Element', {
    oModels: { undefined: { _handleLocalizationChange: fail } },
    mBindingInfos: { text: { parts: [], modelChangeHandler: fail } },
    _handleEvent: fail,
  });
  _LocalizationHelper.registerForUpdate('Elements', () => ({ failing, element }) as any);
  Localization.setLanguage('he');

  expect(calls.slice(-3)).toEqual(['binding', 'localizationChanged language,rtl true', 'area']);
  expect(error).toHaveBeenCalledTimes(3);
});
