/** Every card in both looks. The pictures go to images/browser/: look at them after a change of style. */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { findCards } from '../../tools/gallery/serveGallery.ts';
import { THEMES } from '../../tools/styleSheets.ts';
import { boxOf, screenshot, show, useGallery } from './gallery.ts';
import { showPage, showView } from './view.ts';

useGallery();

/**
 * One flat list of runs, each theme once at 320 and once at 1680 pixels. A theme added to THEMES
 * is thereby covered at both widths without a change here.
 */
const showings = THEMES.flatMap((theme) => [320, 1680].map((width) => ({ theme, width })));

it.each(showings)(
  'shows all cards legibly and within their width: $theme, $width',
  async (showing) => {
    const page = await show(showing);
    // Charts are drawn after their cards appear, so this waits until no chart content is left
    // without a data point. The measurements below need finished drawings.
    await expect
      .poll(() => page.locator('.kawFCardAnalyticalContent:not(:has(.v-datapoint))').count())
      .toBe(0);
    await page.getByText('Harbour Timber').first().waitFor();
    await page.frameLocator('#web-page iframe').getByText('Lentil soup').waitFor();

    // The number of cards is compared with what findCards() lists, so a card that never reaches
    // the page is noticed instead of just being absent from the checks below.
    expect(await page.locator('.kawFCard').count()).toBe(Object.keys(findCards()).length);
    // A blocking message is expected in the card `no-data` and nowhere else. The comparison of the
    // whole list fails both when a further card shows one and when this card stops doing so.
    expect(await idsOfCardsWith(page, '.kawUiIntBlockingMsg')).toEqual(['no-data']);
    // Playwright sends the source of the function to the page and runs it there. So findCutOff and
    // its siblings may use only what they declare themselves and the globals of the browser, no
    // imports or constants of this module. Polling gives the layout time to settle, and a failure
    // lists the ids of the cards.
    await expect.poll(() => page.evaluate(findCutOff)).toEqual([]);
    await expect.poll(() => page.evaluate(findFaintTexts)).toEqual([]);
    await screenshot(page, `${showing.theme}-${showing.width}`, true);
    expect(await page.evaluate(findCoveredControls)).toEqual([]);
    // a tile of news may just be turning to its next article
    await expect.poll(() => page.evaluate(findCoveredTexts)).toEqual([]);
  },
);

it.each([
  '<CheckBox selected="true" />',
  '<Switch state="true" />',
  '<ProgressIndicator percentValue="50" />',
  '<Slider value="40" />',
  '<SegmentedButton><items><SegmentedButtonItem text="Oral" /><SegmentedButtonItem text="Written" /></items></SegmentedButton>',
  '<Avatar initials="AB" />',
  '<Button type="Emphasized" text="Pay" />',
  '<Image mode="Background" src="data:image/gif;base64,R0lGODlhAQABAIAAAP8AAP///yH5BAAAAAAALAAAAAABAAEAAAICRAEAOw==" width="3rem" height="3rem" />',
])('shows its value also on paper, where backgrounds are left out: %s', async (control) => {
  const page = await showPage();
  await showView(page, control, {});
  // The background of the page itself would be printed in one of the two files and not in the
  // other. Without it, a difference can only come from the control.
  await page.evaluate(() => document.body.style.setProperty('background', 'none'));
  // Reading the bytes as latin1 keeps one character for each byte, so binary parts survive the
  // match. Only the streams are compared, which hold what is drawn; the data around them can
  // differ between two files with the same picture. The flag `s` lets the dot run across line
  // breaks.
  const drawn = async (printBackground: boolean) =>
    (await page.pdf({ printBackground })).toString('latin1').match(/stream.*?endstream/gs);
  // Equal drawings mean that the control paints nothing as a background that would be lost when
  // backgrounds are left out.
  expect(await drawn(false)).toEqual(await drawn(true));
});

// Each control binds its state to `/is`, which the test sets to false and then to true. In the
// last one the backslash keeps `${/is}` for the binding: the template literal would otherwise try
// to evaluate it.
it.each([
  '<List mode="SingleSelectMaster"><StandardListItem title="Ana" selected="{/is}" /></List>',
  '<ToggleButton text="Paid" pressed="{/is}" />',
  `<Input valueState="{= \${/is} ? 'Error' : 'None' }" />`,
])('shows its state also with a contrast theme of the system: %s', async (control) => {
  const page = await showPage();
  // With forced colours the browser replaces the colours of the page by those of the system. A
  // state that is told by colour alone can then look the same as its opposite.
  await page.emulateMedia({ forcedColors: 'active' });
  const pictures: string[] = [];
  for (const is of [false, true]) {
    await showView(page, control, { is });
    pictures.push((await page.locator('#view').screenshot()).toString('base64'));
  }
  // Comparing a boolean keeps a failure short: it reports true against false, not two long base64
  // strings.
  expect(pictures[0] === pictures[1]).toBe(false);
});

it('prints all that fields in a narrow column hold, and the room of blank ones', async () => {
  const page = await showPage();
  await showView(
    page,
    `<VBox width="6rem">
      <StepInput value="125" /><DatePicker value="12/24/26" />
      <Select width="100%"><core:Item text="could be better" /></Select>
      <TextArea rows="1" value="{/lines}" /><TextArea height="2rem" value="{/lines}" />
      <TextArea id="blank" rows="5" /><TextArea id="tall" height="8rem" />
      <TextArea id="growing" rows="5" growing="true" />
    </VBox>`,
    { lines: 'one\ntwo\nthree' },
  );
  // Heights come back in the order blank, growing, tall. They are rounded so that fractions of a
  // pixel make no difference between screen and print.
  const measureBlank = () =>
    Promise.all(
      ['blank', 'growing', 'tall'].map(async (id) =>
        Math.round((await boxOf(page.locator(`#view--${id}`))).height),
      ),
    );
  const onScreen = await measureBlank();
  // Both areas have five rows and no text, so the growing one has to start as high as the fixed
  // one.
  expect(onScreen[1]).toBe(onScreen[0]);
  // Gives the ids of the fields whose content is wider or higher than their own box. For a select
  // it measures the span with the text, as there is no input to look at.
  const findCut = () =>
    page
      .locator('#view :is(input, textarea, .kawMSltLabel > span)')
      .evaluateAll((elements) =>
        elements
          .filter(
            ({ scrollWidth, clientWidth, scrollHeight, clientHeight }) =>
              scrollWidth > clientWidth || scrollHeight > clientHeight,
          )
          .map(({ id }) => id),
      );
  // On the screen more than two fields have to be cut. If the column were wide enough for them
  // all, the check in print would pass without proving anything.
  expect((await findCut()).length).toBeGreaterThan(2);
  await page.emulateMedia({ media: 'print' });
  expect(await findCut()).toEqual([]);
  // Print must let full fields grow but must not let empty ones shrink to their content: an area
  // of five rows keeps the height of five rows.
  expect(await measureBlank()).toEqual(onScreen);
});

it('prints an empty field without the example of what can be typed', async () => {
  const page = await showPage();
  await showView(page, '<DatePicker />', {});
  await page.emulateMedia({ media: 'print' });
  const field = page.locator('#view input');
  // The first picture is taken with the placeholder in place, the second after it is removed. They
  // are equal byte for byte only if the placeholder leaves no trace in print.
  const printed = await field.screenshot();
  await field.evaluate((input: HTMLInputElement) => input.removeAttribute('placeholder'));
  expect(printed.equals(await field.screenshot())).toBe(true);
});

it('prints the texts of a dark theme dark, since paper is white', async () => {
  const page = await show({ cards: [], theme: 'kaw_pellam_dark' });
  await showView(page, '<Text id="text" text="Room 12" />', {});
  const readBrightness = () =>
    page.locator('#view--text').evaluate((text) => {
      // The computed colour is a text such as `rgb(29, 45, 62)`. Its brightest channel, here 62,
      // stands for the brightness; a fourth number, the opacity, is left out.
      const channels = getComputedStyle(text).color.match(/\d+/g)!.map(Number);
      return Math.max(...channels.slice(0, 3));
    });
  // Makes sure that the dark theme is in effect and its text light. Otherwise a dark text in print
  // would say nothing about the rules for paper.
  expect(await readBrightness()).toBeGreaterThan(200);
  await page.emulateMedia({ media: 'print' });
  expect(await readBrightness()).toBeLessThan(80);
});

it('keeps the texts of tiles and labels apart, in the flow of the page', async () => {
  const page = await showPage();
  const number = '<TileContent footer="Today"><NumericContent value="12" /></TileContent>';
  const news =
    '<FeedContent contentText="Great outcome of the last talk" subheader="Now" value="352" />';
  const tile = 'GenericTile header="Orders" subheader="Open"';
  await showView(
    page,
    `<Label id="label" required="true" width="8rem" text="The day of the delivery" />
    <SlideTile id="slides"><${tile}>${number}</GenericTile><${tile}>${number}</GenericTile></SlideTile>
    <HBox wrap="Wrap">
      <${tile} frameType="OneByHalf">${number}</GenericTile>
      <${tile} frameType="TwoByHalf">${number}</GenericTile>
      <${tile} state="Failed">${number}</GenericTile>
      <${tile}><TileContent footer="Today">${news}</TileContent></GenericTile>
      <${tile} frameType="TwoByOne"><TileContent footer="Today">${news}</TileContent></GenericTile>
    </HBox>`,
    {},
  );

  const [label, slides] = ['label', 'slides'].map((id) => page.locator(`#view--${id}`));
  expect(await page.evaluate(findCoveredTexts)).toEqual([]);
  // The tile has to follow the label in the flow: it may start at most just under 16 pixels to the
  // right of where the label ends. A label that took up more room than its 8rem would not be
  // noticed here, but a tile pushed away from it is.
  expect((await boxOf(slides)).left).toBeLessThan((await boxOf(label)).right + 16);
  // the mark of a required field is not cut off with the text
  expect(await label.evaluate((element) => element.scrollWidth - element.clientWidth)).toBe(0);
});

it.each([
  '<FormattedText htmlText="{/text}" />',
  '<core:HTML content="{/text}" sanitizeContent="true" />',
])('keeps the links of a text from outside away from the button beside it: %s', async (control) => {
  const page = await showPage();
  // Three ways in which a link could spread over its neighbours: by its size with negative
  // margins, by scaling, and by a class that the library itself uses for a layer.
  const looks = [
    'style="display:block; opacity:0.01; margin:-2000px; width:4000px; height:4000px"',
    'style="display:block; transform:scale(99)"',
    'class="kawUiBlockLayer"',
  ];
  for (const look of looks) {
    const text = `<a ${look} href="https://evil.example">Log in again</a>`;
    await showView(page, `<Button id="pay" text="Pay" />${control}`, { text });
    // Being attached is enough here, since the styles may leave the link clipped or without a
    // visible box. The wait makes sure that the text has been rendered before the click.
    await page.locator('#view a').waitFor({ state: 'attached' });
    // This click is the actual check. Playwright clicks only once the button itself would receive
    // the event at that point; with the link on top it keeps trying until the time limit and the
    // test fails.
    await page.locator('#view--pay').click();
  }
});

/**
 * Repeats an empty column, so `columns(2)` gives `<columns><Column /><Column /></columns>`. The
 * number has to match the cells of the row that follows it.
 */
const columns = (count: number) => `<columns>${'<Column />'.repeat(count)}</columns>`;
const longItem =
  '<core:ListItem text="Harbour Timber and Sons" additionalText="Until September 28, 2026" />';

it.each([
  `<SegmentedButton width="100%"><items>
    ${'<SegmentedButtonItem text="September 2026" />'.repeat(4)}
  </items></SegmentedButton>`,
  `<Table>${columns(5)}<ColumnListItem>
    <ObjectIdentifier title="Desk" text="4500017832" /><CheckBox text="4500017832" />
    <Input value="12.50" description="EUR" /><ComboBox value="12.50" />
    <Select width="100%"><core:Item text="12.50" /></Select>
  </ColumnListItem></Table>`,
  `<Table><columns><Column />
    <Column demandPopin="true" minScreenWidth="Desktop" popinDisplay="Inline"><Text text="Identifikationsnummer" /></Column>
    <Column demandPopin="true" minScreenWidth="Desktop" popinDisplay="Inline"><Text text="Sum" /></Column>
  </columns><ColumnListItem>
    <Text text="Desk" /><Input /><Label text="1,234,567.89 EUR until Monday, September 28, 2026" />
  </ColumnListItem></Table>`,
  `<List><StandardListItem title="Desk" info="Delivered on September 28, 2026" infoState="Success"
    infoStateInverted="true" /></List>`,
  `<IconTabBar><items>
    ${'<IconTabFilter icon="kaw-icon://cart" text="Orders of 2026" count="1,234" />'.repeat(5)}
  </items></IconTabBar>`,
  `<RangeSlider width="100%" min="-1000000" max="1000000" value="-1000000" value2="1000000"
    enableTickmarks="true" />`,
  '<GenericTile><TileContent><NumericContent value="12.345.678.901.234" /></TileContent></GenericTile>',
  '<VBox width="14rem"><f:CalendarInCard xmlns:f="kaw.f" /></VBox>',
  `<ComboBox id="opened" showSecondaryValues="true">${longItem}</ComboBox>`,
])('cuts off no digits on a phone without a "…": %s', async (control) => {
  const page = await showPage();
  // The size is set before the view is created, so the controls are laid out for a phone from the
  // start and not only after a resize.
  await page.setViewportSize({ width: 360, height: 640 });
  await showView(page, control, {});
  const opened = page.locator('#view--opened .kawUiIcon');
  // Only the control with the id `opened` has a list to open. `count()` answers at once without
  // waiting, so this relies on the view being rendered when showView resolves.
  if (await opened.count()) {
    await opened.click();
    await page.getByText('Harbour').waitFor();
  }
  await expect.poll(() => page.evaluate(findCutNumbers)).toEqual([]);
});

// Each entry holds the name for the title, the controls, and the selector of the parts that must
// fit. Only the name appears in the title, as it has a single `%s`.
it.each([
  [
    'a unit',
    `<Table>${columns(3)}<ColumnListItem>
      <Text text="Desk" /><Input value="12.50" description="mm" /><Input value="12.50" description="EUR" />
    </ColumnListItem></Table>`,
    '.kawMInputDescriptionText',
  ],
  [
    'the unit of a narrow field',
    `<HBox>
      <Input width="6rem" value="12.50" description="mm" /><Input width="6rem" value="12.50" description="EUR" />
    </HBox>`,
    '.kawMInputDescriptionText, .kawMInputBaseInner',
  ],
  [
    'the icons of fields',
    `<Table>${columns(4)}<ColumnListItem>
      <Text text="Desk" /><Text text="12" /><ComboBox value="Open" /><DatePicker />
    </ColumnListItem></Table>`,
    '.kawMInputBaseIconContainer',
  ],
  [
    'a number with its scale',
    `<GenericTile><TileContent>
      <NumericContent value="1234567" scale="M" indicator="Up" />
    </TileContent></GenericTile>`,
    '.kawMNCValue',
  ],
  [
    'the texts of buttons that only just have room',
    `<SegmentedButton><items>
      <SegmentedButtonItem text="In preparation" /><SegmentedButtonItem text="September 2026" />
      <SegmentedButtonItem text="October 2026" />
    </items></SegmentedButton>`,
    '.kawMSegBBtnText',
  ],
])('shows %s whole on a phone', async (_, control, texts) => {
  const page = await showPage();
  await page.setViewportSize({ width: 360, height: 640 });
  await showView(page, control, {});
  const cut = await page
    .locator(texts)
    .evaluateAll((parts) => parts.map(({ scrollWidth, clientWidth }) => scrollWidth > clientWidth));
  // The set makes the number of parts irrelevant while still requiring at least one: a selector
  // that matches nothing gives an empty set, which is not equal to the set with false.
  expect(new Set(cut)).toEqual(new Set([false]));
});

it('keeps a currency in one piece where it has no room beside its amount', async () => {
  const page = await showPage();
  const amount = '<ObjectNumber id="amount" number="1,876.35" unit="USD" />';
  await showView(page, `<VBox width="5.5rem">${amount}</VBox>`, {});
  // An inline element has one rectangle for each line it runs over. A unit broken into "US" and
  // "D" would give 2.
  const pieces = await page
    .locator('#view--amount-unit bdi')
    .evaluate((unit) => unit.getClientRects().length);
  expect(pieces).toBe(1);
});

it('keeps the numbers below that of a header in one piece on a phone', async () => {
  const page = await showPage();
  const indicator =
    '<f:NumericSideIndicator title="Target" number="1,234,567.89" unit="EUR/MWh" />';
  await showView(
    page,
    `<VBox width="18rem"><f:NumericHeader xmlns:f="kaw.f.cards" number="1">
      <f:sideIndicators>${indicator.repeat(2)}</f:sideIndicators>
    </f:NumericHeader></VBox>`,
    {},
  );
  const heights = await page
    .getByText('1,234,567.89')
    .evaluateAll((numbers) => numbers.map((number) => number.getBoundingClientRect().height));
  // Both indicators have to be found before their heights are judged, since `Math.max()` of an
  // empty list is -Infinity and would pass the next check.
  expect(heights).toHaveLength(2);
  expect(Math.max(...heights)).toBeLessThan(30);
});

it('keeps a currency beside its amount in a column that is as wide as its content', async () => {
  const page = await showPage();
  // Without a fixed layout the columns take their width from their content, so the note of 360
  // characters presses on the column of the amount.
  await showView(
    page,
    `<Table fixedLayout="false">
      <columns><Column /><Column /></columns>
      <ColumnListItem>
        <Text text="{/note}" /><ObjectNumber id="amount" number="1,876.35" unit="USD" />
      </ColumnListItem>
    </Table>`,
    { note: 'a long note '.repeat(30) },
  );
  const number = await boxOf(page.locator('#view--amount-number'));
  const unit = await boxOf(page.locator('#view--amount-unit'));
  // The unit has to start above the middle of the number. With a number at y 100 and 20 high, the
  // limit is 110; a unit wrapped to the next line would start at about 120.
  expect(unit.y).toBeLessThan(number.y + number.height / 2);
});

it('shows the whole amount beside a long text in an entry of a card', async () => {
  const page = await showPage();
  await showView(
    page,
    `<List width="20rem" xmlns:card="kaw.ui.integration.controls">
      <card:ListContentItem title="Salt">
        <card:attributes>
          <card:ObjectStatus text="{/note}" /><card:ObjectStatus text="12,480.50 EUR" />
        </card:attributes>
      </card:ListContentItem>
    </List>`,
    { note: 'a long note '.repeat(10) },
  );
  const cut = await page
    .locator('.kawUiIntLCIAttrCell')
    .evaluateAll((cells) => cells.map(({ scrollWidth, clientWidth }) => scrollWidth > clientWidth));
  // The note must be cut and the amount must not. The first value also proves that there was too
  // little room for both, without which the second would mean little.
  expect(cut).toEqual([true, false]);
});

it('keeps the groups of an object card apart, also before the window changes', async () => {
  const page = await show({ cards: ['table'], width: 800 });
  await page.locator('ui-integration-card').evaluate((card) => {
    // Each value is a single word of 99 letters with no place to break, which would push the
    // groups into each other if it were allowed to widen its column.
    const groups = ['Flat', 'Tenant'].map((label) => ({
      items: [{ label, value: 'x'.repeat(99) }],
    }));
    const section = { type: 'Object', data: { json: { id: 7 } }, content: { groups } };
    Object.assign(card, {
      manifest: { 'kaw.app': { id: 'test.flat', type: 'card' }, 'kaw.card': section },
    });
  });
  const [flat, tenant] = [/^Flat/, /^Tenant/].map((label) => page.getByText(label));
  // Both groups hold such a value; the first in the document belongs to Flat, whose right edge is
  // needed below.
  const value = page.getByText('xxx').first();
  await value.waitFor();
  const [left, right] = await Promise.all([boxOf(value), boxOf(tenant!)]);
  // Equal y positions show that the groups stand side by side, and the second number is the gap
  // between them. If the value starts at 20 and is 300 wide, Tenant has to start at 336: 336 - 20
  // - 300 = 16.
  expect([(await boxOf(flat!)).y, right.x - left.x - left.width]).toEqual([right.y, 16]);
});

it('scrolls a table card sideways where the user sees it, and not below its last row', async () => {
  const page = await show({ cards: ['table'] });
  const cards = page.locator('ui-integration-card');
  await cards.evaluate((card) => {
    // Thirty rows of 80 letters are too much in both directions, so the card has to scroll down
    // within its 20rem and sideways as well.
    const json = Array.from({ length: 30 }, () => ({ code: 'X'.repeat(80) }));
    const row = { columns: [{ title: 'Code', value: '{code}' }] };
    const section = { type: 'Table', data: { json }, content: { row } };
    const manifest = { 'kaw.app': { id: 'test.codes', type: 'card' }, 'kaw.card': section };
    // Assigning a text to `style` sets the whole inline style of the element, so the card gets its
    // greatest height together with the manifest.
    Object.assign(card, { manifest, style: 'max-height: 20rem' });
  });
  await page.getByText('XXX').first().waitFor();

  // the bar is at the lower edge of what scrolls
  const heights = await cards.locator('div').evaluateAll((boxes) => {
    const isWide = (box: Element) => box.scrollWidth > box.clientWidth;
    const scrolls = (box: Element) => getComputedStyle(box).overflowX === 'auto';
    return boxes.filter((box) => isWide(box) && scrolls(box)).map((box) => box.clientHeight);
  });
  // Exactly one box may scroll sideways; a second one inside it would bring a second bar.
  expect(heights).toHaveLength(1);
  // At a root font size of 16 pixels, 20rem are 320. A box higher than that would have its bar
  // below the visible part of the card.
  expect(heights[0]).toBeLessThanOrEqual(320);
});

it('gives the days of a calendar with clocks all the width of a narrow window', async () => {
  const page = await showPage();
  await page.setViewportSize({ width: 360, height: 800 });
  await showView(page, '<DateTimePicker id="field" />', {});
  await page.locator('#view--field .kawUiIcon').click();

  const day = page.locator('.kawUiCalItem').first();
  // Seven days side by side in 360 pixels can have about 51 each. If the clocks took half of the
  // window, about 25 would be left, which fails. Polling covers the time in which the popup opens.
  await expect.poll(async () => (await boxOf(day)).width).toBeGreaterThan(30);
});

it.each(['TimePicker', 'DateTimePicker'])(
  'shows all hours of the clock of a %s in a low window',
  async (name) => {
    const page = await showPage();
    await page.setViewportSize({ width: 800, height: 650 });
    // The box of 17rem pushes the field down towards the middle of the low window, so the popup
    // has little room both above and below it.
    await showView(page, `<VBox height="17rem" /><${name} id="field" />`, {});
    await page.locator('#view--field .kawUiIcon').click();

    const six = page.locator('.kawMTPCActive .kawMTPCNumber').getByText('6', { exact: true });
    const { x, y, width, height } = await boxOf(six);
    // A click by position hits whatever lies there and does not scroll first, unlike a click on
    // the locator. An hour that is covered or outside the window therefore leaves the value as it
    // was.
    await page.mouse.click(x + width / 2, y + height / 2);
    await expect
      .poll(() => page.getByRole('spinbutton').first().getAttribute('aria-valuenow'))
      .toBe('6');
  },
);

it('shows placeholders in place of the content', async () => {
  const page = await show({ width: 1680, query: { loading: '' } });

  await expect
    .poll(() => idsOfCardsWith(page, '.kawFCardLoadingShimmer:visible'))
    .toHaveLength(Object.keys(findCards()).length);
  await screenshot(page, 'loading', true);
});

it('changes the look of cards that are shown, their charts included', async () => {
  const page = await show({ cards: ['column', 'adaptive', 'list'] });
  // The chart has to be drawn before the theme changes. Otherwise it would simply be drawn in the
  // new colours and the change itself would not be tested.
  await page.locator('.v-datapoint').first().waitFor();
  const background = () =>
    page.locator('#list .kawFCard').evaluate((card) => getComputedStyle(card).backgroundColor);
  const light = await background();

  await page.evaluate(`kaw.ui.requireSync('kaw/ui/core/Theming').setTheme('kaw_pellam_dark')`);
  // The new theme takes effect some time after the call. Only when the background differs from the
  // light one do the contrasts tell something about the dark look.
  await expect.poll(background).not.toBe(light);
  await expect.poll(() => page.evaluate(findFaintTexts)).toEqual([]);
});

it.each([
  ['Number Charts', 'Numeric Point', '1080'],
  ['Scatter Charts', 'Scatter Matrix Chart', 'Measure 1'],
])('writes a composed chart in the colours of the dark theme: %s, %s', async (kind, name, text) => {
  const page = await show({ cards: ['authoring'], theme: 'kaw_pellam_dark', width: 1300 });

  await page.getByRole('button', { name: kind }).click();
  await page.getByRole('menuitem', { name, exact: true }).click();
  // Waits for a text of the chosen chart, so that the contrasts are not read while it is still
  // missing.
  await page.locator('.viz-controls-chart-layer').getByText(text, { exact: true }).waitFor();
  await expect.poll(() => page.evaluate(findFaintTexts)).toEqual([]);
});

it('lays cards out from right to left', async () => {
  const page = await show({ width: 1680, query: { 'kaw-ui-rtl': 'true' } });

  expect(await page.locator('html').getAttribute('dir')).toBe('rtl');
  await expect.poll(() => page.evaluate(findCutOff)).toEqual([]);
  await screenshot(page, 'right-to-left', true);
});

/**
 * Gives the ids of the cards that contain a match, in the order of the document. It reads the page
 * as it is at that moment without waiting, so callers that expect a change have to poll.
 */
function idsOfCardsWith(page: Page, selector: string): Promise<string[]> {
  const cards = page.locator('ui-integration-card', { has: page.locator(selector) });
  return cards.evaluateAll((elements) => elements.map(({ id }) => id));
}

// these run in the page

/** The cards that reach out of the window, whose content is wider than they are, or whose chart is cut. */
function findCutOff(): string[] {
  const isCut = (card: Element) => {
    const { left, right } = card.getBoundingClientRect();
    // Header, content and footer are measured one by one, with a pixel of tolerance for rounded
    // widths.
    const parts = [...card.querySelectorAll('.kawFCardHeader, .kawFCardContent, .kawFCardFooter')];
    // In a chart the height of the drawing is compared with that of the picture around it: 240 in
    // 200 differs by 40 and counts as cut. A card without a chart has 0 for both and passes.
    const [drawing, picture] = ['.v-background-body', '.v-m-root'].map(
      (selector) => card.querySelector(selector)?.getBoundingClientRect().height ?? 0,
    );
    return (
      left < 0 ||
      right > innerWidth ||
      parts.some((part) => part.scrollWidth > part.clientWidth + 1) ||
      Math.abs(drawing - picture) > 1
    );
  };
  return [...document.querySelectorAll('ui-integration-card')].filter(isCut).map(({ id }) => id);
}

/** The texts with less than the contrast of 4.5 that small type needs. Icons and those on a chart's shapes are left out. */
function findFaintTexts(): string[] {
  // Relative luminance as in the WCAG contrast formula, using its power curve for dark channels
  // too. The 0.05 is already added, so dividing two results gives the contrast: white is 1.05 and
  // black about 0.051, a ratio of about 20.7. An opacity in the colour is ignored.
  const luminanceOf = (color: string) => {
    const [red, green, blue] = color
      .match(/[\d.]+/g)!
      .map((part) => ((Number(part) / 255 + 0.055) / 1.055) ** 2.4);
    return 0.2126 * red + 0.7152 * green + 0.0722 * blue + 0.05;
  };
  // Climbs to the nearest ancestor with an opaque background, as the browser writes transparent
  // colours as `rgba(…)`. Half transparent ones are passed over too, not mixed in. At the root the
  // colour is taken as it is.
  const backgroundOf = (element: Element): string => {
    const color = getComputedStyle(element).backgroundColor;
    return color.startsWith('rgba') && element.parentElement
      ? backgroundOf(element.parentElement)
      : color;
  };
  const isFaint = (element: Element) => {
    const { fill, color } = getComputedStyle(element);
    const ratio =
      luminanceOf(element instanceof SVGElement ? fill : color) /
      luminanceOf(backgroundOf(element));
    // The ratio is below 1 for dark text on a light ground, so its inverse is considered as well.
    // Grey 118 on white gives about 0.22, or 4.54 the other way round, and just passes; grey 119
    // gives about 4.48 and is reported.
    return Math.max(ratio, 1 / ratio) < 4.5;
  };

  const others = ['.v-datalabel *', '.v-treemapdatalabel', 'title', 'desc'];
  const icons = ['[class*="GraphIcon"]', '[class*="GraphIcon"] *'];
  // Only elements with text and no child elements are measured, so each text is judged by the
  // colour of its own element.
  return [...document.querySelectorAll(`.kawFCard :not(${[...others, ...icons].join()})`)]
    .filter((element) => element.childElementCount === 0 && element.textContent?.trim())
    .filter((element) => element.checkVisibility() && isFaint(element))
    .map((element) => `${element.closest('ui-integration-card')!.id}: ${element.textContent}`);
}

/** The enabled controls in the window that are not what lies at their own centre. */
function findCoveredControls(): string[] {
  const controls = ['button', 'a[href]', 'input:not([type="file"])', 'select', 'textarea'];
  const disabled = ':disabled, [aria-disabled="true"]';
  const isCovered = (control: Element) => {
    const { x, y, width, height } = control.getBoundingClientRect();
    // The point is relative to the window. For a control whose centre is outside it the result is
    // null, and the control is not reported.
    const top = document.elementFromPoint(x + width / 2, y + height / 2);
    // what a card has scrolled out of sight lies under its neighbours
    const isInCard = !!top && !!control.closest('ui-integration-card')?.contains(top);
    // What lies on top may be a part of the control, such as the icon in a button, or something
    // that contains it, such as a wrapper. Neither counts as covering. Boxes of a pixel or less
    // are hidden inputs and the like, which nobody points at.
    return width > 1 && height > 1 && isInCard && !control.contains(top) && !top.contains(control);
  };
  return [...document.querySelectorAll(`main :is(${controls.join()}):not(${disabled})`)]
    .filter((control) =>
      control.checkVisibility({ visibilityProperty: true, opacityProperty: true }),
    )
    .filter(isCovered)
    .map((control) => `${control.closest('ui-integration-card')?.id}: ${control.id}`);
}

/** The pairs of texts that cover each other. Turned texts are left out, whose boxes are larger than they. */
function findCoveredTexts(): string[] {
  // The component `b` of the matrix is 0 for upright text and not 0 once it is rotated, for
  // example 1 or -1 after a quarter turn.
  const isTurned = (element: Element) =>
    element instanceof SVGGraphicsElement && !!element.getScreenCTM()?.b;
  /** The part of the boxes that no element around them cuts off. */
  const cut = (boxes: DOMRect[], element: Element | null): DOMRect[] => {
    if (!element) {
      return boxes;
    }
    const edge = element.getBoundingClientRect();
    const cutBoxes = boxes.map((box) => {
      // Intersects the box with the edge of the element: a text from 10 to 200 in an element from
      // 0 to 120 is left with 10 to 120. One that lies wholly outside gets the width or height 0
      // and is dropped when the texts are collected.
      const [left, top] = [Math.max(box.left, edge.left), Math.max(box.top, edge.top)];
      const [right, bottom] = [Math.min(box.right, edge.right), Math.min(box.bottom, edge.bottom)];
      return new DOMRect(left, top, Math.max(0, right - left), Math.max(0, bottom - top));
    });
    // An element that lets its content overflow hands the boxes on unchanged. The walk still goes
    // on to the root, since an ancestor further out may cut them.
    const isOpen = getComputedStyle(element).overflow === 'visible';
    return cut(isOpen ? boxes : cutBoxes, element.parentElement);
  };
  // Boxes of lines include some room above and below the letters, so neighbouring lines may touch
  // a little. For heights of 18 and 12 the limit is a third of 12: an overlap of 4 pixels is
  // accepted, 5 is not. Sideways, up to 2 pixels are accepted.
  const cover = (one: DOMRect, other: DOMRect) =>
    Math.min(one.right, other.right) - Math.max(one.left, other.left) > 2 &&
    Math.min(one.bottom, other.bottom) - Math.max(one.top, other.top) >
      Math.min(one.height, other.height) / 3;

  const texts: { text: string; boxes: DOMRect[] }[] = [];
  // Walking over text nodes, not elements, gives the extent of the letters without the padding
  // around them. The page needs a `main` element, or this throws.
  const walker = document.createTreeWalker(document.querySelector('main')!, NodeFilter.SHOW_TEXT);
  while (walker.nextNode()) {
    const parent = walker.currentNode.parentElement!;
    const text = walker.currentNode.textContent!.trim();
    const isShown = parent.checkVisibility({ visibilityProperty: true, opacityProperty: true });
    if (text && isShown && !isTurned(parent) && !parent.closest('title, desc, style')) {
      const range = document.createRange();
      range.selectNodeContents(walker.currentNode);
      // One rectangle for each line, so a wrapped text does not claim the empty space beside its
      // short last line.
      const boxes = cut([...range.getClientRects()], parent);
      texts.push({ text, boxes: boxes.filter(({ width, height }) => width > 1 && height > 1) });
    }
  }
  // Each text is compared only with those after it, so a pair is reported once, as in "Orders /
  // Open", and no text is compared with itself.
  return texts.flatMap((one, index) =>
    texts
      .slice(index + 1)
      .filter((other) => one.boxes.some((box) => other.boxes.some((each) => cover(box, each))))
      .map((other) => `${one.text} / ${other.text}`),
  );
}

/** The texts and values of which digits are out of sight, though no visible "…" says so. */
function findCutNumbers(): string[] {
  // One rectangle around all lines is enough here, as only the left and right edges are used.
  const edgesOf = (node: Node) => {
    const range = document.createRange();
    range.selectNodeContents(node);
    return range.getBoundingClientRect();
  };
  const isCut = (text: Node) => {
    const { left, right } = edgesOf(text);
    for (let element = text.parentElement; element; element = element.parentElement) {
      const box = element.getBoundingClientRect();
      const { display, overflowX, textOverflow, color, backgroundColor } =
        getComputedStyle(element);
      // For the root element the window counts instead of its box, since a number beyond the
      // window is out of sight even where no element cuts it.
      const isWindow = element === document.documentElement;
      const [start, end] = isWindow ? [0, innerWidth] : [box.left, box.right];
      // Overflow has no effect on inline elements, so these never cut anything.
      const cuts = isWindow || (display !== 'inline' && overflowX !== 'visible');
      if (cuts && (left < start - 1 || right > end + 1)) {
        // what only screen readers get is cut on purpose, and a popup stands out of its area
        const isMeant = box.width <= 1;
        // The innermost element that cuts the text decides. An ellipsis there tells the user that
        // something is missing, unless it has the colour of its background and cannot be seen.
        return !isMeant && (textOverflow !== 'ellipsis' || color === backgroundColor);
      }
    }
    return false;
  };
  // The value of an input is not a text node, so the walker below cannot find it. Its width is
  // measured on a canvas in the font of the field instead.
  const hasNoRoom = (field: HTMLInputElement) => {
    const { paddingLeft, paddingRight, font } = getComputedStyle(field);
    const pen = document.createElement('canvas').getContext('2d')!;
    pen.font = font;
    const room =
      field.clientWidth - Number.parseFloat(paddingLeft) - Number.parseFloat(paddingRight);
    // A field has to have room for its whole value or for one digit with the "…", whichever is
    // narrower. If these need 40 and 18 pixels, a room of 20 is enough and 10 is not. An empty
    // value needs 0 and passes.
    return room < Math.min(pen.measureText('1…').width, pen.measureText(field.value).width);
  };

  const found: string[] = [];
  // The whole body is searched, so that an opened list is included wherever it is attached. The
  // input fields further down are taken from the view alone.
  const walker = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
  while (walker.nextNode()) {
    const { parentElement, textContent } = walker.currentNode;
    const isShown = parentElement!.checkVisibility({ visibilityProperty: true });
    if (isShown && /\d/.test(textContent!) && isCut(walker.currentNode)) {
      found.push(textContent!);
    }
  }
  const fields = [...document.querySelectorAll<HTMLInputElement>('#view .kawMInputBaseInner')];
  return [...found, ...fields.filter(hasNoRoom).map(({ value }) => value)];
}

it('shows a text of very many lines in an adaptive card without holding the page', async () => {
  const page = await show({ cards: ['adaptive'] });
  const text = page.locator('.ac-textBlock').first();
  const duration = await text.evaluate((block) => {
    block.append(...Array.from({ length: 80_000 }, () => document.createElement('br')));
    // The clock starts after the 80,000 breaks are added. Asking for the box then forces the
    // browser to lay them out at once, so the difference is the time of the layout.
    const start = performance.now();
    block.getBoundingClientRect();
    return performance.now() - start;
  });
  // where each line is compared with those before it, 15 seconds and more
  expect(duration).toBeLessThan(5_000);
});

it('shows a letter with very many accents without holding the page', async () => {
  const page = await showPage();
  const item = '<StandardListItem title="Text" info="{/text}" />';
  // The text is bound in two places, and a short one is shown first. Thus the time measured is
  // that of the update, not of creating the controls.
  await showView(page, `<Text text="{/text}" /><List>${item}</List>`, { text: 'short' });
  const duration = await page.locator('#view').evaluate(async (view) => {
    const text = `a${'\u0301'.repeat(150_000)}`;
    const start = performance.now();
    kaw.ui
      .requireSync('kaw/ui/core/Element')
      .getElementById('view')!
      .getModel()!
      .setProperty('/text', text);
    // Waits frame by frame until both places hold the new text, 2 × 150,001 characters. This
    // relies on both controls keeping every character in the document; one that shortened the text
    // would let the loop run until the time limit of the test.
    while (view.textContent!.length < 2 * text.length) {
      await new Promise(requestAnimationFrame);
    }
    // Forces the layout of the last change, which would otherwise happen after the time is taken.
    view.getBoundingClientRect();
    return performance.now() - start;
  });
  // where the browser shapes all of them together, half a minute
  expect(duration).toBeLessThan(5_000);
});
