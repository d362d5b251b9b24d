/*
 * Renders a chart container with different contents and checks its toolbar, the content it shows
 * and the details of a selection. The helper show places the container in the page, waits for the
 * rendering and clears everything up after the test. Most checks read the rendered page, while
 * those on the toolbar's order and the zoom buttons look at the container's own tools.
 */
import { expect, it, onTestFinished, vi } from 'vitest';
import Localization from '../../../../../src/kaw/base/i18n/Localization.ts';
import { OverflowToolbar } from '../../../../../src/kaw/m/OverflowToolbar.ts';
import { Text } from '../../../../../src/kaw/m/Text.ts';
import { ChartContainer } from '../../../../../src/kaw/suite/ui/commons/ChartContainer.ts';
import { ChartContainerContent } from '../../../../../src/kaw/suite/ui/commons/ChartContainerContent.ts';
import { ChartContainerToolbarPlaceholder } from '../../../../../src/kaw/suite/ui/commons/ChartContainerToolbarPlaceholder.ts';
import { Icon } from '../../../../../src/kaw/ui/core/Icon.ts';
import { JSONModel } from '../../../../../src/kaw/ui/model/json/JSONModel.ts';
import { FlattenedDataset } from '../../../../../src/kaw/viz/zt5/data/FlattenedDataset.ts';
import { MeasureDefinition } from '../../../../../src/kaw/viz/zt5/data/MeasureDefinition.ts';
import { press } from '../../../../support/gestures.ts';
import { platform } from '../../../../support/platform.ts';

async function show(settings: object) {
  // Legend and zoom buttons are off unless a test asks for them, which keeps them out of the
  // toolbar where tests compare its content or press the first button.
  const container = new ChartContainer({ showLegendButton: false, showZoom: false, ...settings });
  container.placeAt(document.body.appendChild(document.createElement('div')));
  onTestFinished(() => {
    container.destroy();
    document.body.replaceChildren();
  });
  await platform.flush();
  return container;
}

/**
 * The text serves twice: as the content that is shown and as the title by which the button for it
 * is found.
 */
const content = (text: string, visible = true) =>
  new ChartContainerContent({ visible, title: text, content: new Text({ text }) });

it('puts its buttons where the application has left a place', async () => {
  const [before, after] = [new Text({ text: 'A' }), new Text({ text: 'B' })];
  const placeholder = new ChartContainerToolbarPlaceholder();
  const container = await show({
    title: 'T',
    showFullScreen: true,
    toolbar: new OverflowToolbar({ content: [before, placeholder, after] }),
    content: [content('one')],
  });
  const { title, fullScreen } = container._tools;
  // The placeholder marks where the container's buttons go: directly in front of it. The
  // container's title still comes first, ahead of the application's own content.
  expect(container.getToolbar()!.getContent()).toEqual([
    title,
    before,
    fullScreen,
    placeholder,
    after,
  ]);
});

it('takes the pictures of its buttons from where the data says, and puts nothing else into that address', async () => {
  // The braces are part of the address, yet read like a binding to /iban, which the model does
  // have. Passing the value on as a setting would insert CH12; the expected three pictures, two
  // for contents and one custom icon, keep the braces.
  const picture = 'https://hotel.example/{/iban}';
  const named = () => content('one').bindProperty('icon', '/picture');
  const customIcons = new Icon().bindProperty('src', '/picture');
  const models = new JSONModel({ picture, iban: 'CH12' });
  const container = await show({ content: [named(), named()], customIcons, models });
  const pictures = Array.from(container.getDomRef()!.querySelectorAll('img'));
  expect(pictures.map((image) => image.getAttribute('src'))).toEqual([picture, picture, picture]);
});

it('shows a selector that the page adds once the dimensions are known', async () => {
  const container = await show({ content: [content('one')] });
  container.addDimensionSelector(new Text({ text: 'By region' }));
  await platform.flush();
  expect(container.getDomRef()!.textContent).toContain('By region');
});

it('shows the first content that is visible, and another when the user chooses it', async () => {
  const contents = [content('one', false), content('two'), content('three')];
  const container = await show({ content: contents });
  const changed = vi.fn();
  container.attachContentChange(changed);
  const shown = () => container.getDomRef('chartArea')!.textContent;
  expect(shown()).toBe('two');

  press(container.getDomRef()!.querySelector('[title=three]'));
  await platform.flush();
  expect(shown()).toBe('three');
  expect(changed).toHaveBeenCalledOnce();
  // Hides the content that is being shown. The container then falls back to the first visible one,
  // which is "two", since "one" was hidden from the start.
  contents[2].setVisible(false);
  container.invalidate();
  await platform.flush();
  expect(shown()).toBe('two');
});

// The level runs from 0, where zooming out is pointless, to 1, where zooming in is. An undefined
// level leaves both open, but null allows neither, so the two must not be treated alike, nor may 0
// count as missing.
it.each([
  [undefined, [true, true]],
  [null, [false, false]],
  [0, [true, false]],
  [1, [false, true]],
  [0.5, [true, true]],
])('offers what a zoom at %s leaves to do', async (level, enabled) => {
  const container = await show({});
  container._manageZoomIcons(level);
  const { zoomIn, zoomOut } = container._tools;
  expect([zoomIn.getEnabled(), zoomOut.getEnabled()]).toEqual(enabled);
});

it('tells what is selected in the way of its user, as the chart does', async () => {
  Localization.setLanguage('de');
  // The language is global, so it is set back for the tests that follow.
  onTestFinished(() => void Localization.setLanguage('en'));
  const chart = Object.assign(new Text(), {
    // The text in "Day.d" stands for the raw number of Day, and the row number is not shown at
    // all.
    vizSelection: () => [
      {
        data: {
          _context_row_number: 1,
          Day: 1793491200000,
          'Day.d': '1.11.26',
          Year: 2026,
          Weight: 12.345,
          Price: null,
        },
      },
    ],
    // The dataset tells measures from dimensions: Weight is formatted as a German number, 12,345,
    // whereas Year stays 2026 without a separator. The empty Price keeps its label and gets no
    // value.
    getDataset: () =>
      new FlattenedDataset({
        measures: ['Weight', 'Price'].map((name) => new MeasureDefinition({ name })),
      }),
  });
  const container = await show({
    showSelectionDetails: true,
    content: new ChartContainerContent({ content: chart }),
  });
  press(container.getDomRef()!.querySelector('button'));
  await platform.flush();
  const item = document.querySelector('.kawMSLI')!;
  expect(item.textContent).toBe('1.11.26Year: 2026, Weight: 12,345, Price: ');
});
