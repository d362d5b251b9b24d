/*
 * Tests that drive a target filter through its rendered links and read back the filters, the
 * counts and the texts that are left. Rows are written as short texts, turned into sales and
 * served by a V2 service or a V4 store; show() renders a filter over them and returns helpers that
 * look up the current quadrants and links at each call. A step that asks the service must be
 * followed by a flush, since the links change only with the answer. Private members are read where
 * the page itself does not show the state.
 */
import { expect, it, onTestFinished, vi } from 'vitest';
import type { Button } from '../../../../../src/kaw/m/Button.ts';
import type { Select } from '../../../../../src/kaw/m/Select.ts';
import { TargetFilter } from '../../../../../src/kaw/suite/ui/commons/TargetFilter.ts';
import { TargetFilterColumn } from '../../../../../src/kaw/suite/ui/commons/TargetFilterColumn.ts';
import { TargetFilterMeasureColumn } from '../../../../../src/kaw/suite/ui/commons/TargetFilterMeasureColumn.ts';
import quadrantArea from '../../../../../src/kaw/suite/ui/commons/targetfilter/quadrantArea.ts';
import type { Model } from '../../../../../src/kaw/ui/model/Model.ts';
import { ODataModel } from '../../../../../src/kaw/ui/model/odata/v2/ODataModel.ts';
import { IntegerType } from '../../../../../src/kaw/ui/model/type/Integer.ts';
import { StringType } from '../../../../../src/kaw/ui/model/type/String.ts';
import { press } from '../../../../support/gestures.ts';
import { openAggregation } from '../../../../support/openAggregation.ts';
import { platform } from '../../../../support/platform.ts';
import { type Sale, startSales } from '../../../../support/salesService.ts';

/**
 * Takes three words with single blanks between them: 'DE axe 2020' becomes Country 'DE', Product
 * 'axe' and the number 2020 as Year. The year has to be a number, because a later test expects one
 * as filter value.
 */
const sale = (text: string): Sale => {
  const [Country, Product, Year] = text.split(' ');
  return { Country, Product, Year: Number(Year) };
};

/**
 * DE has three rows, the other two countries one each. 'constructor' is also a name that plain
 * objects inherit, so a lookup by value in such an object would find something that was never put
 * there.
 */
const SALES = ['DE axe 2020', 'DE axe 2021', 'DE bolt 2021', 'FR axe 2020', 'constructor cap 2022'];

const startV2 = (sales: Sale[]): Model => new ODataModel(startSales(sales).url);

/**
 * The V4 rows need a key and a measure of their own: ID is the index as text, and with a Count of
 * 1 per row a sum over Count equals the number of rows.
 */
function startV4(sales: Sale[]): Model {
  const { model, store } = openAggregation();
  store.sales = sales.map((row, index) => ({ ...row, ID: String(index), Count: 1 }));
  return model;
}

async function show(sales = SALES, createModel = startV2) {
  const filter = new TargetFilter({
    entitySet: 'Sales',
    columns: ['Country', 'Product', 'Year'].map(
      (path) => new TargetFilterColumn({ path, title: path }),
    ),
    measureColumn: new TargetFilterMeasureColumn({ path: 'Count' }),
  });
  // Columns are created without a type; Year, the third, gets its type before there is a model.
  filter.getColumns()[2].setType(new IntegerType());
  const place = document.body.appendChild(document.createElement('div'));
  filter.placeAt(place);
  // Registered before the first await, so filter and place go away even where a later step of the
  // test fails.
  onTestFinished(() => {
    filter.destroy();
    place.remove();
  });
  // the model may come after the first rendering
  await platform.flush();
  filter.setModel(createModel(sales.map(sale)));
  await platform.flush();

  const quadrant = (index: number) => filter._aQuadrants[index];
  const links = (index: number) => quadrant(index)._cloud.getLinks();
  // Finds the link by its text at the moment of the call, as links may show other values after an
  // answer. A text that is not offered throws here. Toggling a selected value takes the selection
  // back.
  const toggle = async (index: number, text: string) => {
    links(index)
      .find((link) => link.getText() === text)!
      .firePress();
    await platform.flush();
  };
  const texts = (index: number) => links(index).map((link) => link.getText());
  return { filter, quadrant, links, texts, toggle };
}

it.each([
  ['V2', startV2],
  ['V4', startV4],
])('offers in the other quadrants what a selection leaves: %s', async (_version, createModel) => {
  const { filter, texts, toggle } = await show(SALES, createModel);
  expect(texts(0)).toEqual(['DE', 'FR', 'constructor']);
  const changed = vi.fn();
  const canceled = vi.fn();
  filter.attachFilterChange(changed).attachCancel(canceled);

  // One row has this country, so one product and one year remain, while the quadrant of the
  // selection itself goes on offering all three countries.
  await toggle(0, 'constructor');
  expect([texts(0).length, texts(1), texts(2)]).toEqual([3, ['cap'], ['2022']]);
  await toggle(0, 'DE');
  await toggle(0, 'constructor');
  // DE alone is left, with three rows: two from 2021 and one from 2020, which is why 2021 comes
  // first.
  expect([texts(1), texts(2)]).toEqual([
    ['axe', 'bolt'],
    ['2021', '2020'],
  ]);
  await toggle(1, 'bolt');
  expect(texts(2)).toEqual(['2021']);
  expect(filter._countDisplay.getDomRef()!.textContent).toBe('1');
  expect(changed).toHaveBeenCalledTimes(4);

  // the later selection was made among values that are not there any more
  await toggle(0, 'DE');
  expect(filter._aSelectionHistory).toEqual([]);
  // Taking back DE, the first selection, drops 'bolt' with it, so the years of all five rows are
  // offered again. Both selections go with a single cancel event.
  expect(filter.getFilters()).toEqual([]);
  expect(texts(2)).toEqual(['2020', '2021', '2022']);
  expect(canceled).toHaveBeenCalledTimes(1);
});

it('marks and sizes its values by themselves where an answer brings them in another order', async () => {
  // Over all rows bolt leads with three to two; within DE axe leads with two to one. The answer
  // therefore swaps the two links, and mark and size have to follow the value, not the position.
  const sales = ['DE axe 2020', 'DE axe 2021', 'DE bolt 2021', 'FR bolt 2020', 'FR bolt 2021'];
  const { links } = await show(sales);
  const find = (index: number, text: string) =>
    links(index).find((link) => link.getText() === text)!;
  expect(find(1, 'bolt').hasStyleClass('Medium')).toBe(true);

  find(0, 'DE').firePress();
  find(1, 'bolt').firePress(); // before the answer
  await platform.flush();
  expect(links(1).map((link) => [link.getText(), link.getEmphasized()])).toEqual([
    ['axe', false],
    ['bolt', true],
  ]);
  expect(find(1, 'axe').hasStyleClass('Medium')).toBe(true);
});

// Braces mark a binding in the settings of a control, so such a value must reach each text as
// plain data.
it('lists a selected value with braces as it is, and lets go of it', async () => {
  const { filter, quadrant, links, toggle } = await show(['{0f8fad5b} axe 2020', 'DE axe 2021']);
  const selection = () => document.getElementById(filter.getId('selection'))!;
  await toggle(0, '{0f8fad5b}');
  expect(selection().textContent).toContain('{0f8fad5b}');
  const link = links(0).find((each) => each.getText() === '{0f8fad5b}')!;
  // Pretends a text wider than its link; pressing such a link opens a popover with the full text.
  vi.spyOn(link.getDomRef()!, 'scrollWidth', 'get').mockReturnValue(99);
  press(link);
  await platform.flush();
  const fullText = document.querySelector('.kawSuiteUiTFPopoverText');
  expect(fullText?.textContent).toBe('{0f8fad5b}');

  press(selection().querySelector('button')!.id);
  await platform.flush();
  expect([filter.getFilters(), quadrant(0).hasFilters()]).toEqual([[], false]);
});

it('selects the value that it shows in full, whatever the link has come to stand for', async () => {
  const { quadrant, links } = await show(['DE axe 2020', 'DE axe 2021', 'FR bolt 2020']);
  const [link, other] = links(0);
  vi.spyOn(link.getDomRef()!, 'scrollWidth', 'get').mockReturnValue(99);
  press(link);
  await platform.flush();
  // The popover was opened for DE; now the link below it shows FR. The button in the popover must
  // still select DE.
  link.setBindingContext(other.getBindingContext()); // as a late answer does
  expect(link.getText()).toBe('FR');

  press(document.querySelector('.kawSuiteUiTFPopover footer button'));
  expect(quadrant(0).getFiltersSet()).toEqual([{ key: 'DE', text: 'DE' }]);
});

it('says what the number in the middle counts, also where it stays the same', async () => {
  // With a single row the number is 1 before and after the selection, so the text cannot depend on
  // a change of the number.
  const { filter, toggle } = await show(['DE axe 2020']);
  const text = () => filter._panel.showSelectedLink.getText();
  expect(text()).toBe('Show all');
  await toggle(0, 'DE');
  expect(text()).toBe('Show selected');
  await toggle(0, 'DE');
  expect(text()).toBe('Show all');
});

it('counts nothing where the service fails, and says so', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const service = startSales(SALES.map(sale));
  // The service is kept at hand to change its answers later; the empty list is ignored by this way
  // of creating the model.
  const { filter, toggle } = await show([], () => new ODataModel(service.url));
  const text = () => filter._countDisplay.getDomRef()!.textContent;
  expect(text()).toBe('5');
  const { respond } = service;
  service.respond = () => ({ status: 500, body: '' });
  await toggle(0, 'DE');
  expect(text()).toBe('–');
  service.respond = respond;
  // DE is still selected from the failed attempt, so its three rows and the one of FR make 4.
  await toggle(0, 'FR');
  expect(text()).toBe('4');
});

it.each([
  ['V2', startV2, new IntegerType()],
  ['V2 without a type', startV2, new StringType()],
  ['V4', startV4, new IntegerType()],
  ['V4 without a type', startV4, new StringType()],
])(
  'selects from all values, of which a search hides some: %s',
  async (_case, createModel, type) => {
    const { filter, quadrant, toggle } = await show(SALES, createModel);
    // Replaces the type that show() has set, when the model is already there.
    filter.getColumns()[2].setType(type);
    await toggle(2, '2020');
    quadrant(2).fnShowValueHelper();
    await platform.flush();
    const dialog = quadrant(2)._getDialog();
    const titles = () => dialog.getItems().map((item: any) => item.getTitle());
    expect(titles()).toEqual(['2020', '2021', '2022']);

    // The search hides 2020, which is selected. Confirming must add 2022 and keep the hidden one.
    dialog._oSearchField.setValue('2022');
    dialog.fireLiveChange(dialog._getSearchParameters());
    await platform.flush();
    expect(titles()).toEqual(['2022']);
    dialog.getItems()[0].setSelected(true);
    dialog._confirmButton.firePress();
    await platform.flush();
    expect([...quadrant(2)._oFilters.keys()]).toEqual(['2020', '2022']);
    // The key is text, but the filter compares with the number, whichever type the column has.
    expect(quadrant(2)._oFilters.get('2022')!.filter.oValue1).toBe(2022);
  },
);

it('restores a saved selection in the order in which it was made', async () => {
  const { filter, quadrant, texts, toggle } = await show();
  await toggle(2, '2021');
  await toggle(0, 'DE');
  const saved = filter._getFiltersSet();
  const [select, save] = filter._variants.control.getItems() as [Select, Button];
  save.firePress();
  // Undoes the selection and then gives the first quadrant another column, so that restoring has
  // to bring back columns as well as filters.
  await toggle(2, '2021');
  quadrant(0).setColumn(filter.getColumns()[1].getId());
  await platform.flush();
  expect(texts(0)).toEqual(['axe', 'bolt', 'cap']);

  // The change event is fired by hand, as a user's choice would do.
  select.setSelectedKey('1').fireChange({});
  await platform.flush();
  expect(filter.equalFiltersSet(filter._getFiltersSet(), saved)).toBe(true);
  // The year was selected before the country; the order matters because taking back an earlier
  // selection drops later ones.
  expect(filter._aSelectionHistory).toEqual([2, 0]);
  expect(texts(1)).toEqual(['axe', 'bolt']);
});

it('gives links sizes by their counts', async () => {
  const { quadrant, links } = await show([]);
  const cloud = quadrant(0)._cloud;
  const sizesOf = (counts: number[]) => {
    const made = counts.map((count) => {
      // Without sales the cloud has no links, so each count gets a clone of its own.
      const link = links(0)[0] ?? cloud._othersLink.clone();
      return link.setCount(String(count));
    });
    cloud._setFontSizes(made);
    return made.map((link) =>
      ['Large', 'Medium', 'Small', 'Smallest'].filter((size) => link.hasStyleClass(size)).join(),
    );
  };
  expect(sizesOf([50, 50, 20])).toEqual(['Medium', 'Medium', 'Small']);
  // A size depends on the other counts too: 50 was Medium above and is Small here.
  expect(sizesOf([100, 75, 50, 25, 1])).toEqual([
    'Large',
    'Medium',
    'Small',
    'Smallest',
    'Smallest',
  ]);
});

it('finds the room between two circles', () => {
  const rows = quadrantArea.rowsOf(
    { outerRadius: 200, height: 200, innerRadius: 60, offset: 20, margin: 10 },
    { isCompact: false, isPhone: false },
  );
  // At offset 20 the inner circle of radius 60 still reaches about 57 to the side, and with the
  // margin of 10 the first row starts at 67. The rows at 77 and 134 lie beyond that circle and
  // start at the margin; the last is narrow because the outer circle closes in.
  expect(rows.map(({ offset, start, width }) => [offset, start, width])).toEqual([
    [20, 67, 118],
    [77, 10, 139],
    [134, 10, 51],
  ]);
});
