/** Texts that begin with no letter, on a page that is read from right to left. */
import { expect, it } from 'vitest';
import { boxOf, show, useGallery } from './gallery.ts';
import { showPage, showView } from './view.ts';

// Measures in a browser where characters and boxes stand, because the text in the DOM stays the
// same whichever way it is drawn. Where a text node can be reached, a Range around one character
// gives its left edge, and comparing such edges gives the order a reader sees. Form fields and
// chart labels are judged by screenshots or by the positions that SVG reports. Pages turn right to
// left through the kaw-ui-rtl parameter when they load, or through a later change of language.
// Functions given to evaluate run in the page, so values of the test reach them only as arguments.
useGallery();

/**
 * Has no letter that would set a direction. In a paragraph read from right to left each group of
 * digits keeps its order, but the groups follow one another leftwards, so it would be drawn as
 * "0100 555 8 46+".
 */
const PHONE = '+46 8 555 0100';
const PAYLOAD = {
  type: 'AdaptiveCard',
  version: '1.5',
  body: [
    { type: 'TextBlock', text: PHONE },
    { type: 'Input.ChoiceSet', style: 'expanded', choices: [{ title: PHONE, value: 'a' }] },
  ],
  actions: [{ type: 'Action.Submit', title: PHONE }],
};
const CONTROLS = {
  'kaw/m/Text': { text: PHONE },
  'kaw/m/Link': { text: PHONE },
  'kaw/m/Label': { text: PHONE },
  'kaw/m/Title': { text: PHONE },
  'kaw/m/Token': { text: PHONE },
  'kaw/m/ObjectStatus': { text: PHONE },
  'kaw/m/ObjectAttribute': { text: PHONE },
  'kaw/m/ObjectNumber': { number: PHONE, unit: 'USD' },
  'kaw/m/StandardListItem': { title: PHONE, description: PHONE, info: PHONE },
  'kaw/suite/ui/commons/ProcessFlowLaneHeader': { text: PHONE },
  'kaw/suite/ui/commons/taccount/TAccountItemProperty': { value: PHONE },
  'kaw/suite/ui/commons/Timeline': { content: [{ dateTime: '2026-12-30', text: PHONE }] },
  'kaw/suite/ui/commons/networkgraph/Graph': { nodes: [{ key: 'a', title: PHONE }] },
  'kaw/ui/integration/widgets/Card': {
    manifest: {
      'kaw.app': { id: 'test.phone', type: 'card' },
      'kaw.card': { type: 'AdaptiveCard', content: PAYLOAD },
    },
  },
};

it('shows phone numbers in their own order, and an amount apart from its currency', async () => {
  const page = await show({ cards: ['list'], query: { 'kaw-ui-rtl': 'true' } });
  const place = page.locator('#place');
  await page.evaluate((controls) => {
    document.body.insertAdjacentHTML('beforeend', '<div id="place"></div>');
    for (const [name, settings] of Object.entries(controls)) {
      const Control = Reflect.get(globalThis, 'kaw').ui.requireSync(name);
      new Control(settings).placeAt('place');
    }
  }, CONTROLS);
  // Eight controls with a single text, three texts in the list item, four in the process flow,
  // account, timeline and graph, and three in the card's payload make 18. Waiting for all of them
  // keeps the walk below from passing because something has not been drawn yet.
  await expect.poll(() => place.getByText(PHONE).count()).toBe(18);

  const turned = await place.evaluate((root, phone) => {
    const walker = document.createTreeWalker(root, NodeFilter.SHOW_TEXT);
    const found: string[] = [];
    while (walker.nextNode()) {
      const { data, parentElement } = walker.currentNode as Text;
      // Left edges of the first and the last character, here 0 and 13. The plus sign must stand
      // left of the final zero; if the groups were reversed, it would be at the far right.
      const [first, last] = [0, data.length - 1].map((at) => {
        const range = document.createRange();
        range.setStart(walker.currentNode, at);
        range.setEnd(walker.currentNode, at + 1);
        return range.getBoundingClientRect().left;
      });
      if (data === phone && first > last) {
        // Collects the id of the nearest control around the text, so that a failure names the
        // controls concerned.
        found.push(parentElement!.closest('[data-kaw-ui]')!.id);
      }
    }
    return found;
  }, PHONE);
  expect(turned).toEqual([]);

  const [number, unit] = await Promise.all(
    ['Text', 'Unit'].map((part) => place.locator(`.kawMObjectNumber${part} bdi`).boundingBox()),
  );
  // The unit belongs to the left of the number here, so the gap runs from the unit's right edge to
  // the number's left edge. More than two pixels means that they neither touch nor overlap.
  expect(number!.x - (unit!.x + unit!.width)).toBeGreaterThan(2);
});

it('shows the phone number in a field of an adaptive card in its own order', async () => {
  const page = await show({ cards: [], query: { 'kaw-ui-rtl': 'true' } });
  await page.evaluate(
    (body) => {
      const Card = kaw.ui.requireSync('kaw/ui/integration/widgets/Card');
      const content = { type: 'AdaptiveCard', version: '1.5', body };
      const section = { type: 'AdaptiveCard', content };
      const manifest = { 'kaw.app': { id: 'test.fields', type: 'card' }, 'kaw.card': section };
      new Card({ manifest }).placeAt(document.querySelector('main')!);
    },
    [
      { type: 'Input.Text', id: 'phone', value: PHONE },
      { type: 'Input.ChoiceSet', id: 'call', value: 'a', choices: [{ title: PHONE, value: 'a' }] },
    ],
  );

  // The text drawn inside an input or select is not a text node that a tree walker finds, so
  // pictures are compared instead of character positions.
  for (const name of ['input', 'select']) {
    const field = page.locator(`main ${name}`);
    // its arrow would change sides
    await field.evaluate((element) => element.style.setProperty('appearance', 'none'));
    const shown = await field.screenshot();
    // Forces left-to-right order while holding the text at the right edge. If the number was
    // already drawn that way, nothing moves and both pictures are equal byte by byte; reversed
    // groups would change the picture.
    await field.evaluate((element) =>
      Object.assign(element.style, { direction: 'ltr', textAlign: 'right' }),
    );
    expect((await field.screenshot()).equals(shown), name).toBe(true);
  }
});

it('cuts a text of the other direction at its end', async () => {
  const page = await show({ cards: [], query: { 'kaw-ui-rtl': 'true' } });
  // Much longer than the 8rem of the box, so every control has to cut it. Laid out from right to
  // left, the line would overflow on the left and lose its beginning instead of its end.
  const text = 'A standing desk with two motors';
  await showView(
    page,
    `<VBox id="box" width="8rem">
      <Text text="${text}" wrapping="false" /><Title text="${text}" /><Label text="${text}" />
      <Input value="${text}" />
      <List><StandardListItem title="${text}" description="${text}" /></List>
    </VBox>`,
    {},
  );

  const beginnings = await page.locator('#view--box').evaluate((box, start) => {
    const walker = document.createTreeWalker(box, NodeFilter.SHOW_TEXT);
    const found: boolean[] = [];
    while (walker.nextNode()) {
      const node = walker.currentNode as Text;
      if (node.data === start) {
        const range = document.createRange();
        range.setEnd(node, 1);
        range.setStart(node, 0);
        // The first letter has to start inside the box; one pixel is allowed for rounding. A
        // letter pushed out on the left would have a smaller left edge than the box.
        found.push(range.getBoundingClientRect().left > box.getBoundingClientRect().left - 1);
      }
    }
    return found;
  }, text);
  // Text, Title, Label and the list item's title and description give five text nodes. The value
  // of the Input is not among them, since it is no text node of the page.
  expect(beginnings).toEqual([true, true, true, true, true]);
});

it('shows a number as it is behind a name that turns its own letters round', async () => {
  const page = await showPage();
  // Ends with the character that overrides the direction to right-to-left. Nothing closes it, so
  // without isolation it would reach on to the end of the paragraph and turn a following 12 into
  // 21.
  const name = 'Anna\u202e';
  await showView(
    page,
    `<VBox id="box" xmlns:suite="kaw.suite.ui.commons">
      <List><GroupHeaderListItem title="${name}" count="12" /></List>
      <suite:Timeline><suite:TimelineItem userName="${name}" title="12" /></suite:Timeline>
      <ObjectAttribute title="${name}" text="12" />
      <GenericTile header="Votes"><TileContent unit="${name}" footer="12" /></GenericTile>
      <Text text="{/name} {/votes}" />
    </VBox>`,
    { name, votes: 12 },
  );
  const box = page.locator('#view--box');
  await box.getByText('12').last().waitFor();

  const places = await box.evaluate((root) => {
    const walker = document.createTreeWalker(root, NodeFilter.SHOW_TEXT);
    const found: number[][] = [];
    while (walker.nextNode()) {
      const node = walker.currentNode as Text;
      // Searches inside the node instead of comparing the whole, because the number may share its
      // text node with other characters, as it does in the last Text, where name and votes form
      // one string.
      const start = node.data.indexOf('12');
      if (start >= 0) {
        found.push(
          [start, start + 1].map((at) => {
            const range = document.createRange();
            range.setStart(node, at);
            range.setEnd(node, at + 1);
            return range.getBoundingClientRect().left;
          }),
        );
      }
    }
    return found;
  });
  // One pair for each of the five controls: the 1 must be left of the 2. The fixed length also
  // fails the test if a control does not show its number at all.
  expect(places.map(([one, two]) => one! < two!)).toEqual([true, true, true, true, true]);
});

it('keeps the day of an Arabic date with its month behind a Latin name', async () => {
  const page = await showPage();
  // Comes before the view is created, so that the date is formatted in Arabic from the start.
  await page.evaluate(() => kaw.ui.requireSync('kaw/base/i18n/Localization').setLanguage('ar-EG'));
  // The source pattern tells the type how to read the string in the model; what is shown follows
  // the language.
  const day =
    "{path: '/day', type: 'kaw.ui.model.type.Date', formatOptions: {source: {pattern: 'yyyy-MM-dd'}}}";
  await showView(page, `<Text id="text" text="Anna ${day} (3)" />`, { day: '2027-01-26' });
  const text = page.locator('#view--text');
  await expect.poll(() => text.textContent()).toContain('2027');

  const order = await text.evaluate((element) => {
    const walker = document.createTreeWalker(element, NodeFilter.SHOW_TEXT);
    const node = walker.nextNode() as Text;
    // Left edge of the first occurrence of a part. This works because no part is contained in an
    // earlier one: 01 and 26 do not occur in 2027.
    const leftOf = (part: string) => {
      const range = document.createRange();
      const start = node.data.indexOf(part);
      range.setStart(node, start);
      range.setEnd(node, start + part.length);
      return range.getBoundingClientRect().left;
    };
    return ['Anna', '2027', '01', '26', '(3)'].map((part) => [part, leftOf(part)] as const);
  });
  const fromLeft = order.toSorted(([, one], [, other]) => one - other).map(([part]) => part);
  // The date runs from right to left within itself, so seen from the left its year comes first and
  // its day last. Digits behind a Latin letter take on that letter's direction, which could draw
  // the nearest part of the date towards Anna and away from the others.
  expect(fromLeft).toEqual(['Anna', '2027', '01', '26', '(3)']);
});

it('begins the labels of a chart with their first letter', async () => {
  const page = await show({ cards: [], query: { 'kaw-ui-rtl': 'true' } });
  await showView(
    page,
    `<viz:VizFrame id="chart" vizType="bar" xmlns:viz="kaw.viz.zt5.controls"
      xmlns:data="kaw.viz.zt5.data" xmlns:feeds="kaw.viz.zt5.controls.common.feeds">
      <viz:dataset><data:FlattenedDataset data="{/rows}">
        <data:dimensions><data:DimensionDefinition name="Time" value="{time}" /></data:dimensions>
        <data:measures><data:MeasureDefinition name="Guests" value="{guests}" /></data:measures>
      </data:FlattenedDataset></viz:dataset>
      <viz:feeds>
        <feeds:FeedItem uid="categoryAxis" type="Dimension" values="Time" />
        <feeds:FeedItem uid="valueAxis" type="Measure" values="Guests" />
      </viz:feeds>
    </viz:VizFrame>`,
    { rows: [{ time: '12:30–13:00', guests: 4 }] },
  );

  const isInOrder = await page.getByText('12:30–13:00').evaluate((label) => {
    const text = label as unknown as SVGTextContentElement;
    // Character 0 is the 1 of 12:30 and character 6 the 1 of 13:00, behind five characters and the
    // dash. Turned round, the label would read 13:00–12:30 and the second position would be the
    // smaller one.
    return text.getStartPositionOfChar(0).x < text.getStartPositionOfChar(6).x;
  });
  expect(isInOrder).toBe(true);
});

it('shows the hours of a time to the left of its minutes where a phone has inputs for them', async () => {
  const page = await show({ cards: [], query: { 'kaw-ui-rtl': 'true' } });
  await showView(page, '<TimePickerInputs id="time" displayFormat="HH:mm" />', {});
  const hours = await boxOf(page.locator('#view--time-inputH'));
  const minutes = await boxOf(page.locator('#view--time-inputM'));
  // Hours and minutes are separate fields, so it is their layout that must not be mirrored, not
  // the order within a text.
  expect(hours.right).toBeLessThan(minutes.left);
});

it('opens popups beside their opener after the user has changed to such a language', async () => {
  const page = await showPage();
  const popup = page.locator('.kawMPopover');
  await showView(
    page,
    `<FlexBox justifyContent="Center"><Button id="opener" text="Note" /></FlexBox>
    <Popover id="popover" title="A note"><Text text="Long enough for more than one line" /></Popover>`,
    {},
  );
  const open = () =>
    page.evaluate(() => {
      const { getElementById } = kaw.ui.requireSync('kaw/ui/core/Element');
      const popover = getElementById('view--popover') as unknown as { openBy(by: unknown): void };
      popover.openBy(getElementById('view--opener'));
    });
  // Opens the popup once before the language changes, so that the second opening meets a popover
  // that has already been in use from left to right.
  await open();
  await page.keyboard.press('Escape');
  await popup.waitFor({ state: 'hidden' });

  await page.evaluate(() => kaw.ui.requireSync('kaw/base/i18n/Localization').setLanguage('ar'));
  await open();
  const opener = await boxOf(page.getByRole('button', { name: 'Note' }));
  // The opener is in the middle of the row, with room on both sides. Once the language is Arabic,
  // the popup has to end left of it.
  await expect.poll(async () => (await boxOf(popup)).right).toBeLessThan(opener.left);
});
