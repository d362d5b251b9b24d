/*
 * Works the property editor of a chart through the elements on the page, as a user would, and
 * checks what reaches the drawing and the properties of the chart. Most tests begin with a helper
 * that makes a chart and an editor, connects them, and waits until both can be used; they then
 * choose a section, change a control and wait for the chart to follow. Queries search the whole
 * document, so that helper also empties the page when its test ends. Spin fields, number formats
 * and the colour rule for slices are tested directly, without a chart.
 */
import axe from 'axe-core';
import { beforeAll, expect, it, onTestFinished, vi } from 'vitest';
import type { CheckBox } from '../../../../src/kaw/m/CheckBox.ts';
import type { Select } from '../../../../src/kaw/m/Select.ts';
import type { Slider } from '../../../../src/kaw/ui/commons/Slider.ts';
import type { TextField } from '../../../../src/kaw/ui/commons/TextField.ts';
import { Element as UIElement } from '../../../../src/kaw/ui/core/Element.ts';
import FlatTableDataset from '../../../../src/kaw/viz/api/data/FlatTableDataset.ts';
import Chart from '../../../../src/kaw/viz/controls/chart/Chart.ts';
import type { ChartData } from '../../../../src/kaw/viz/controls/common/chartContents.ts';
import GlobalConfig from '../../../../src/kaw/viz/controls/common/config/GlobalConfig.ts';
import type Event from '../../../../src/kaw/viz/controls/common/events/Event.ts';
import FeedItem from '../../../../src/kaw/viz/controls/common/feeds/FeedItem.ts';
import PropertyEditor from '../../../../src/kaw/viz/controls/propertyeditor/PropertyEditor.ts';
import ColorPicker from '../../../../src/kaw/viz/controls/propertyeditor/pickers/ColorPicker.ts';
import FormatPicker from '../../../../src/kaw/viz/controls/propertyeditor/pickers/FormatPicker.ts';
import formatStrings from '../../../../src/kaw/viz/controls/propertyeditor/pickers/formatStrings.ts';
import DonutGetPropertiesByCtx from '../../../../src/kaw/viz/controls/propertyeditor/sections/helpers/DonutGetPropertiesByCtx.ts';
import Spin from '../../../../src/kaw/viz/controls/propertyeditor/spin/Spin.ts';
import startControls from '../../../../src/kaw/viz/controls/startControls.ts';
import installTextMeasuring from '../../../../src/kaw/viz/host/installTextMeasuring.ts';
import { press } from '../../../support/gestures.ts';
import { country, countryFeeds, revenue, salesCrosstable, salesTable } from './fixtures.ts';

beforeAll(() => {
  startControls();
  installTextMeasuring();
});

const EDITOR = '.viz-controls-propertyeditor-';
const all = (selector: string) => [...document.querySelectorAll<HTMLElement>(selector)];
const addElement = () => document.body.appendChild(document.createElement('div'));

/** The editor then turns to the chart's whole area. */
const whenDrawn = (chart: Chart) =>
  new Promise((resolve) => chart.vizOn('initialized.test', resolve));

/** A chart with its editor, in the order in which applications make them. */
async function edit(type: string, data: ChartData, feeds = countryFeeds()) {
  const element = addElement();
  Object.assign(element.style, { width: '600px', height: '400px' });
  const chart = new Chart(element, {
    ...GlobalConfig.defaultUIConfig(GlobalConfig.DEFAULT_UICONFIG_TYPE_CHART),
    useBuiltInPropertyZoneInteraction: true,
  });
  const editor = new PropertyEditor(addElement());
  editor.connect(chart.vizUid());
  // Listening has to begin before the chart is created, or the event could pass before anyone
  // waits for it.
  const isDrawn = whenDrawn(chart);
  chart.createViz({ type, data, feeds, properties: { title: { text: 'Sales' } } });
  // Registered before the first wait, so that the page is emptied even if the chart never gets
  // drawn and the wait fails.
  onTestFinished(() => {
    editor.destroy();
    chart.destroy();
    document.body.replaceChildren();
  });
  await isDrawn;
  // The labels may follow the drawing with some delay, and a test that started earlier would find
  // no controls.
  await vi.waitFor(() => expect(all(`${EDITOR}section .kawMLabel`).length).toBeGreaterThan(0));
  return { chart, editor };
}

/**
 * Selects the item and then fires the change itself, which is how the editor learns of the choice.
 * The caption must be one that the picker offers for the present chart, as there is no item to
 * select otherwise.
 */
function pickSection(caption: string) {
  const picker = UIElement.closestTo(all(`${EDITOR}section-picker .kawMSlt`)[0]) as Select;
  const selectedItem = picker.getItems().find((item) => item.getText() === caption)!;
  picker.setSelectedItem(selectedItem).fireChange({ selectedItem });
}

/**
 * The swatches may appear some time after the picker opens. Until then the access to the first
 * match throws, and waitFor tries again. The colour is matched against the title of a swatch, so
 * it has to be written the same way, capitals included.
 */
const pickColor = (index: number, color: string) => {
  all(`${EDITOR}colorpicker-pickercontainer`)[index].click();
  return vi.waitFor(() =>
    all(`${EDITOR}colorpicker-views-container [title="${color}"]`)[0].click(),
  );
};

it('edits the part of an info chart that the user clicks', async () => {
  const { chart } = await edit('info/column', salesTable([10, 20]));
  // Nothing in the chart has been clicked yet, so the colour goes to the background of the whole
  // chart.
  await pickColor(0, '#F2C037');
  expect(chart.vizProperties()!.general.background.color).toBe('#F2C037');

  // After this click the same first picker belongs to the second data point, so the first point
  // must keep its colour.
  all('.v-datapoint')[1].dispatchEvent(new MouseEvent('click', { bubbles: true }));
  await pickColor(0, '#2E9E5B');
  const fills = all('.v-datapoint').map((one) => one.querySelector('[fill]')!.getAttribute('fill'));
  expect(fills[1]).toBe('#2E9E5B');
  expect(fills[0]).not.toBe('#2E9E5B');

  // Passing the saved state through JSON leaves plain data only, so the colour of the point cannot
  // survive by way of a shared object.
  const saved = JSON.parse(JSON.stringify(chart.save()));
  chart.load(saved);
  await vi.waitFor(() =>
    expect(all('.v-datapoint')[1].querySelector('[fill]')!.getAttribute('fill')).toBe('#2E9E5B'),
  );
});

it('edits all selected data points at once, and leaves other kinds of charts as they are', async () => {
  const { chart } = await edit('info/column', salesTable([10, 20, 30]));
  const fillsOf = (selector: string) =>
    all(selector).map((one) => one.querySelector('[fill]')?.getAttribute('fill'));
  // Points are selected by their data: C0 with 10 and C1 with 20. The click that follows hits one
  // of them, and the colour must still go to both, while the third point stays outside the
  // selection.
  chart.vizSelection(
    [10, 20].map((revenue, index) => ({ data: { country: `C${index}`, revenue } })),
  );
  all('.v-datapoint')[1].dispatchEvent(new MouseEvent('click', { bubbles: true }));
  await pickColor(0, '#2E9E5B');
  const [first, second, third] = fillsOf('.v-datapoint');
  expect([first, second]).toEqual(['#2E9E5B', '#2E9E5B']);
  expect(third).not.toBe('#2E9E5B');

  // The picked colours belong to the column chart. The points of the line all get the colour that
  // the third column has by default.
  chart.vizType('info/line');
  await vi.waitFor(() => expect(all('.v-lines')).toHaveLength(1));
  expect(fillsOf('.v-datapoint')).toEqual([third, third, third]);
  chart.vizType('viz/column');
  const content = { type: 'info/column', data: salesTable([10, 20, 30]), feeds: countryFeeds() };
  // An update that returns to the column chart must bring the picked colours back, even after two
  // other types in between.
  chart.vizUpdate(content);
  await vi.waitFor(() => expect(fillsOf('.v-datapoint')).toEqual([first, second, third]));
  // Creating the chart anew with the very same content starts afresh, so the picked colours are
  // gone.
  chart.createViz(content);
  await vi.waitFor(() => expect(fillsOf('.v-datapoint')).toEqual([third, third, third]));
});

it('offers series by their names, also where those have braces', async () => {
  // A name in braces could be taken for a placeholder to fill in. It must reach the list letter
  // for letter.
  const names = ['{0f8fad5b}', 'DE'];
  const data = new FlatTableDataset({
    metadata: {
      fields: [
        { id: 'country', name: 'Country', semanticType: 'Dimension' },
        { id: 'revenue', name: 'Revenue', semanticType: 'Measure' },
      ],
    },
    data: names.map((name, index) => [name, 10 + index]),
  });
  await edit('info/column', data, [
    new FeedItem('regionColor', 'Dimension', [country]),
    new FeedItem('primaryValues', 'Measure', [revenue]),
  ]);
  pickSection('Data Points');
  await vi.waitFor(() => expect(all(`${EDITOR}section .kawMSlt`)).toHaveLength(1));
  const series = UIElement.closestTo(all(`${EDITOR}section .kawMSlt`)[0]) as Select;
  expect(series.getItems().map((item) => item.getText())).toEqual(names);
});

// The end is the largest value times the 1.1 of the slider: 20 gives 22, and 0.000004 gives
// 0.0000044. The comparison is exact, so rounding to a fixed number of places would fail for the
// small values.
it.each([
  [[10, 20], 22],
  [[-0.000001, 0.000004], 0.0000044],
])('lengthens the scale of %o', async (values, end) => {
  const { chart } = await edit('info/column', salesTable(values));
  pickSection('Value Axis');
  await vi.waitFor(() => expect(all(`${EDITOR}section [role=slider]`)).toHaveLength(2));
  // The first of the two sliders sets the upper end of the scale.
  const slider = UIElement.closestTo(all(`${EDITOR}section [role=slider]`)[0]) as Slider;
  slider.setValue(1.1).fireChange({ value: 1.1 });
  expect(chart.vizProperties()!.plotArea.primaryScale.maxValue).toBe(end);
});

it('leaves the scale to the data when bars get labels', async () => {
  const { chart } = await edit('info/bar', salesTable([10, 20]));
  pickSection('Data Labels');
  await vi.waitFor(() => expect(all(`${EDITOR}section .kawMCb`)).toHaveLength(2));
  press(all(`${EDITOR}section .kawMCb`)[0]);
  // The value 1900 lies far beyond the first data. An axis text of 2000 shows that the scale has
  // followed, so switching the labels on must not have fixed its end near 20.
  chart.vizUpdate({ data: salesTable([10, 1900]) });
  await vi.waitFor(() =>
    expect(all('.v-m-root text').map((text) => text.textContent)).toEqual(
      expect.arrayContaining(['1900', '2000']),
    ),
  );
});

it('gives the colour of all data points to the legend, too', async () => {
  await edit('info/column', salesTable([10, 20]));
  pickSection('Data Points');
  await pickColor(0, '#2E9E5B');
  // Two columns and one marker in the legend make three marks. Capitals are evened out, since both
  // ways of writing a colour mean the same.
  const marks = all('.v-datapoint [fill], .v-legend-marker');
  const fills = marks.map((mark) => mark.getAttribute('fill')!.toUpperCase());
  expect(fills).toEqual(Array(3).fill('#2E9E5B'));
});

it('offers the fonts of a legend for as long as that shows', async () => {
  await edit('info/column', salesTable([10, 20]));
  pickSection('Legend');
  // Looks at the element itself and at everything around it, because a control may be hidden
  // through its row or its group.
  const isOffered = (one: Element) => !one.closest('[style*="display: none"]');
  const fonts = () => all(`${EDITOR}section .kawUiTfComboIcon`).map(isOffered);
  await vi.waitFor(() => expect(all(`${EDITOR}section .kawMCb`)).toHaveLength(2));
  expect(fonts()).toEqual([true, true]);
  // The first of the two boxes switches the legend, and the controls for its fonts must disappear
  // with it.
  press(all(`${EDITOR}section .kawMCb`)[0]);
  expect(fonts()).toEqual([false, false]);
});

it('draws the markers of a line in the shape that the user picks', async () => {
  await edit('info/line', salesTable([10, 20]));
  pickSection('Markers');
  await vi.waitFor(() => all(`${EDITOR}iconpicker-container button`)[0].click());
  const shape = all('[aria-label=star]')[0];
  // The path is read from the button that the user picks, so the test compares the markers with
  // the icon and needs no fixed shape of its own.
  const star = shape.querySelector('path')!.getAttribute('d');
  shape.click();
  const shapes = () =>
    all('.v-datapoint').map((one) => one.querySelector('path')?.getAttribute('d'));
  await vi.waitFor(() => expect(shapes()).toEqual([star, star]));
});

it('draws a loaded chart with the same data labels, and none once their texts are hidden', async () => {
  const { chart } = await edit('info/donut', salesTable([10, 20]), countryFeeds('pie'));
  const labels = () => all('.v-datalabel').map((one) => [one.innerHTML, one.getAttribute('fill')]);
  // Reverses the present state: the first call brings the labels in, and the last one takes them
  // away again.
  const toggle = async () => {
    pickSection('Data Labels');
    await vi.waitFor(() => expect(all(`${EDITOR}section .kawMCb`)).toHaveLength(1));
    press(all(`${EDITOR}section .kawMCb`)[0]);
  };
  await toggle();
  await pickColor(0, '#F2C037');
  const drawn = labels();
  // The colour was picked in capitals, but the labels of this chart carry it in small letters.
  expect(drawn).toMatchObject([
    [expect.anything(), '#f2c037'],
    [expect.anything(), '#f2c037'],
  ]);

  // The promise that was awaited at the start is already settled, so the second drawing needs one
  // of its own, again made before the loading begins.
  const isLoaded = whenDrawn(chart);
  chart.load(JSON.parse(JSON.stringify(chart.save())));
  await isLoaded;
  expect(labels()).toEqual(drawn);
  await toggle();
  expect(labels()).toEqual([]);
});

it('edits all of a classic chart, with nothing for parts that it does not have', async () => {
  const { chart } = await edit('viz/column', salesCrosstable([10, 20]));
  // The headers are looked up once, but their texts are read on each try, so captions that are
  // filled in later still count.
  const headers = all('.collapse');
  await vi.waitFor(() =>
    expect(headers.map((one) => one.textContent)).toEqual(['Data Labels', 'X Axis', 'Y Axis']),
  );
  const fonts = all(`${EDITOR}font-row .kawMSltLabel`).map((one) => one.textContent);
  expect(fonts.slice(0, 4)).toEqual(['Arial', '12', 'Arial', '13']);
  const box = UIElement.closestTo(all(`${EDITOR}section .kawMCb`)[0]) as CheckBox;
  box.setSelected(true).fireSelect({ selected: true });
  expect(chart.vizProperties()!.dataLabel.visible).toBe(true);

  await pickColor(0, '#F2C037');
  // The classic chart writes the colour in decimal: F2, C0 and 37 are 242, 192 and 55.
  await vi.waitFor(() =>
    expect(all('.v-datalabel')[0].getAttribute('fill')).toBe('rgb(242, 192, 55)'),
  );
  // The fill sits on the group, and its texts inherit it. A fill of their own would win over the
  // picked colour, so they must have none.
  expect(all('.v-datalabel text').map((label) => label.getAttribute('fill'))).toEqual([null, null]);

  // the size of a font holds also where smaller ones are usual
  press(all(`${EDITOR}font-row .kawMSlt`)[1]);
  await vi.waitFor(() => press(all('[role=option]').find((one) => one.textContent === '18')));
  chart.size({ width: 300, height: 200 });
  expect(all('.v-datalabel')[0].getAttribute('font-size')).toBe('18px');
});

it('abbreviates a number, and leaves no sign of how that is saved', async () => {
  await edit('viz/number', salesCrosstable([1_500_000]));
  const boxes = all(`${EDITOR}section .kawMCb`);
  press(boxes.find(({ textContent }) => textContent === 'Abbreviate')!);
  const texts = () => all('.viz-controls-chart-layer text').map(({ textContent }) => textContent);
  // The whole text is compared, so nothing of the stored format may show. Without decimals 1.5
  // million is rounded up to 2M.
  await vi.waitFor(() => expect(texts()[0]).toBe('2M'));
});

it('leaves the looks of a number behind when another type follows', async () => {
  const { chart } = await edit('viz/number', salesCrosstable([10]));
  await vi.waitFor(() => expect(all('.collapse')).not.toEqual([]));
  // The number hides its title although one was given with the text "Sales". This setting comes
  // with the type, so it must not stay when columns follow.
  expect(chart.vizProperties()!.title.visible).toBe(false);

  chart.vizUpdate({
    type: 'viz/column',
    feeds: countryFeeds(),
    data: salesCrosstable([10, 20]),
  });
  expect(chart.vizProperties()!.title.visible).toBe(true);
});

// Rows without feeds get the country feeds through the default of the parameter. The second row
// puts the country on regionColor instead, so that the section for data points is also checked for
// a chart fed by series.
it.each([
  ['info/column', ['Chart Area', 'Legend', 'Category Axis', 'Value Axis', 'Data Points']],
  [
    'info/column',
    ['Data Points'],
    [countryFeeds()[1], new FeedItem('regionColor', 'Dimension', [country])],
  ],
  ['info/line', ['Lines', 'Markers']],
  ['info/donut', ['Slices'], countryFeeds('pie')],
  ['viz/number', ['Chart']],
])('names all fields of %s in %o', async (type, sections, feeds = countryFeeds()) => {
  await edit(type, (type === 'viz/number' ? salesCrosstable : salesTable)([10, 20]), feeds);

  for (const section of sections) {
    pickSection(section);
    // An element for a control may be empty for a while. Checking before it is filled would pass
    // over the field that belongs there.
    await vi.waitFor(() => expect(all(`${EDITOR}control:empty`)).toEqual([]));
    // what waits for a choice counts too
    for (const hidden of all(`${EDITOR}section [style*="display: none"]`)) {
      hidden.style.display = '';
    }
    // Opening the popups can bring in more fields, so the wait for empty controls is repeated
    // afterwards.
    for (const opener of all(`${EDITOR}section .kawUiTfComboIcon`)) {
      opener.click();
    }
    await vi.waitFor(() => expect(all(`${EDITOR}control:empty`)).toEqual([]));

    // Only the rules about names, forms and ARIA are run, and the drawn chart is left out, because
    // the fields of the editor are the subject here.
    const { violations } = await axe.run(
      { include: 'body', exclude: '.v-m-root' },
      { runOnly: ['cat.name-role-value', 'cat.forms', 'cat.aria'] },
    );
    const faults = violations.flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id}: ${html}`));
    // A soft expectation lets the loop go on, so one run reports the faults of all sections, each
    // under its name.
    expect.soft(faults, section).toEqual([]);
    // a slider's own name only says that it has a handle
    expect.soft(all('[role=slider]:not([aria-labelledby*=" "])'), section).toEqual([]);
  }
});

it('remembers picked colours, the latest first, except those that are always at hand', async () => {
  const told = vi.fn();
  const { editor } = await edit('info/column', salesTable([10, 20]));
  // The mock keeps references to its arguments. The list is copied so that a later change to it
  // cannot alter what was told before.
  editor.addEventListener('recentColorsChanged', ({ data }: Event<string[]>) => told([...data]));
  // Opens the first picker, enters the text in the first input and fires the change, then clicks
  // the same picker again.
  const mix = async (text: string) => {
    all(`${EDITOR}colorpicker-pickercontainer`)[0].click();
    const input = await vi.waitFor(() => {
      const found = all(
        '.kawUiColorPicker input[type=text], .kawUiColorPicker .kawMInputBaseInner',
      );
      expect(found.length).toBeGreaterThan(0);
      return found[0];
    });
    const field = UIElement.closestTo(input) as TextField;
    field.setValue(text).fireChange({ value: text });
    all(`${EDITOR}colorpicker-pickercontainer`)[0].click();
  };
  await mix('#010203');
  await mix('#040506');
  // This colour is in the list already. It must move to the front and not appear twice, so three
  // changes leave two entries.
  await mix('#010203');
  expect(told).toHaveBeenCalledTimes(3);
  // The list is a static field shared by all tests here, so this exact comparison holds only as
  // long as no earlier test mixes a colour of its own.
  expect(ColorPicker._recentColors).toEqual(['rgba(1,2,3,1)', 'rgba(4,5,6,1)']);
  // A colour from the swatches is always on offer, so it must not enter the list, and the number
  // of events stays at three.
  await pickColor(0, '#CC3D3D');
  expect(told).toHaveBeenCalledTimes(3);
  expect(all(`${EDITOR}colorpicker-views-container`)).toHaveLength(1);
});

it('asks no host for a recent colour that an application has stored', async () => {
  await edit('info/column', salesTable([10, 20]));
  // The entry is more than a colour: as part of a style it would make the browser load a picture.
  // It may appear as the title of its swatch, but in no style attribute.
  ColorPicker._recentColors.unshift('red; background: url(https://hosts.example/)');
  // The entry was put at the front of the shared list, so shift takes that one out again and
  // leaves the others.
  onTestFinished(() => void ColorPicker._recentColors.shift());
  all(`${EDITOR}colorpicker-pickercontainer`)[0].click();
  await vi.waitFor(() => expect(all('[title*="hosts.example"]')).toHaveLength(1));
  expect(all('[style*="hosts.example"]')).toEqual([]);
});

// Text that is no number counts as 0, and a value beyond a limit becomes that limit. At one
// decimal place -0.04 rounds to zero and must lose its sign. An empty text stays empty and fires
// no event, whereas the other values fire exactly one.
it.each([
  [{ decimals: 2 }, '3.14159', '3.14'],
  [{ decimals: 2 }, 'abc', '0.00'],
  [{ decimals: 2 }, -0.5, '-0.50'],
  [{ decimals: 1 }, -0.04, '0.0'],
  [{ min: 0, max: 10 }, 12, '10'],
  [{ min: 0, max: 10 }, -3, '0'],
  [{}, '', ''],
])('a spin field with %o shows %s as "%s"', (options, value, text) => {
  const spin = new Spin(addElement(), options);
  const told = vi.fn();
  spin.addEventListener('spinChanged', told);
  spin.setValue(value);
  expect(spin.getValue()).toBe(text);
  expect(told).toHaveBeenCalledTimes(text ? 1 : 0);
  spin.destroy();
});

it('a held button steps faster and faster, and stops with its field', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const spin = new Spin(addElement(), {});
  // Fields made by other tests may have left their elements on the page, so the last button is the
  // one that belongs to this field.
  all(`${EDITOR}spin-upButton`).at(-1)!.dispatchEvent(new MouseEvent('mousedown'));
  expect(spin.getValue()).toBe('1');
  // The press itself has already counted one step. Two more follow within these 975 ms, which
  // makes 3. The button is never released, so it is left to destroy to end the timer.
  vi.advanceTimersByTime(400 + 320 + 255);
  expect(spin.getValue()).toBe('3');
  spin.destroy();
  expect(vi.getTimerCount()).toBe(0);
});

// The text between two prefix marks becomes the prefix, and likewise for the suffix, where #minus#
// is read as a minus sign. A comma in the pattern asks for separators, and the digits after the
// point give the decimals. Only the listed properties are compared, so a row names just those that
// matter to it.
it.each([
  ['#,##0.00[ZARN#UNIT]m', { decimal: 2, showSep: true, abbrOption: '[ZARN#UNIT]m' }],
  ['###0u', { decimal: 0, showSep: false, useAbbr: true, abbrOption: 'u' }],
  ['0.0%', { decimal: 1, displayAsPercent: true, displayAsNumber: false }],
  ['[ZARN#PFIX]$[ZARN#PFIX]#,##0.00[ZARN#UNIT]k', { prefix: '$', decimal: 2 }],
  ['###0[ZARN#SFIX]#minus#x[ZARN#SFIX]', { suffix: '-x', prefix: null }],
])('reads the number format %s, and writes it again', (format, item) => {
  expect(formatStrings.parse(format)).toMatchObject(item);
  // Composing must return the very same text, so parsing may not lose anything that is needed to
  // write the format again.
  expect(formatStrings.compose(formatStrings.parse(format))).toBe(format);
});

// 12.345 has three decimal places and gives three zeros, a whole number gives none, and without a
// sample there is no format at all.
it.each([
  [12.345, '0.000'],
  [100, '0'],
  [undefined, undefined],
])('a format for %s has its decimal places', (sample, format) => {
  expect(FormatPicker.analysisFormatString(sample)).toBe(format);
});

it('finds the colour of a slice by the entry that says most, unless a later one holds for all', () => {
  const germany = { ctx: { Country: 'DE' }, paras: { color: 'red' } };
  const everyone = { paras: { color: 'blue' } };
  const target = { ctx: { Country: 'DE', Year: 2020 } };
  const exact = { ctx: { Country: 'DE', Year: 2020 }, paras: { color: 'green' } };
  // An entry applies when its ctx fits the target, and one without ctx fits everything. The blue
  // entry wins when it comes last, but yields to a later one for DE. The green entry matches two
  // values against one for the red, so it wins although the red comes later.
  const colorOf = (...entries: object[]) => DonutGetPropertiesByCtx(target, entries)?.color;
  expect(colorOf(germany, everyone)).toBe('blue');
  expect(colorOf(everyone, germany)).toBe('red');
  expect(colorOf(exact, germany)).toBe('green');
});
