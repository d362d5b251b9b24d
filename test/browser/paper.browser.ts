/** What somebody reads who has only the printed sheets. */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { boxOf, countSheets, holdsFocus, show, useGallery } from './gallery.ts';
import { openById, showPage, showView } from './view.ts';

// Shows markup in a page, brings it onto paper and checks that nothing is cut off, covered,
// repeated or left out. There are two ways to look: counting the sheets, which tells where content
// breaks, and `layOutForPaper`, after which boxes and texts can be measured in the page itself.
// `LONG` supplies the model for content that has to run over more than one sheet. Some tests then
// return to the screen, because what was changed for paper has to be undone. Where sizes may
// settle late, the measurements are polled.
useGallery();

/** Each takes more than one sheet. */
const LONG = { lines: 'Line\n'.repeat(90), rows: Array.from({ length: 200 }, () => ({})) };

/** A pixel, which an image stretches. */
const PICTURE =
  'data:image/gif;base64,R0lGODlhAQABAIAAAP8AAP///yH5BAAAAAAALAAAAAABAAEAAAICRAEAOw==';

/**
 * The markup can bind to `{/lines}` and `{/rows}`, since `LONG` is its model. Several calls may
 * follow each other on one page, which is how two variants of the same content are compared.
 */
async function countSheetsOf(page: Page, content: string): Promise<number> {
  await showView(page, content, LONG);
  return countSheets(page);
}

/** In the steps that the browser takes. */
async function layOutForPaper(page: Page): Promise<void> {
  // the page has listened for longer, so it has made itself smaller by then
  const medium = await page.evaluateHandle(() => {
    // Emulating a medium does not send the events of printing, so this one is sent by hand, before
    // the medium changes, as a browser does it.
    window.dispatchEvent(new Event('beforeprint'));
    const print = matchMedia('print');
    // The promise is wrapped in an object on purpose. A bare one would be awaited by
    // `evaluateHandle`, and the change it waits for comes only after that call has returned.
    return { changed: new Promise((resolve) => print.addEventListener('change', resolve)) };
  });
  await page.emulateMedia({ media: 'print' });
  // The page must not be in the print medium beforehand, otherwise no change comes and this never
  // ends. Tests that lay out twice go back to the screen in between.
  await medium.evaluate(({ changed }) => changed);
}

it('prints the sums of a table below its last row, and not on each sheet', async () => {
  const page = await showPage();
  const print = (sum: string) =>
    countSheetsOf(
      page,
      `<Table items="{/rows}">
        <columns><Column><footer><Image src="${PICTURE}" height="${sum}" /></footer></Column></columns>
        <ColumnListItem><Text text="Row" /></ColumnListItem>
      </Table>`,
    );
  // The picture in the footer stands for the sums. Printed once, its 250 pixels cost one more
  // sheet at most. Repeated on five sheets, say, it would take 1250 pixels and push the rows
  // further.
  expect(await print('250px')).toBeLessThanOrEqual((await print('1px')) + 1);
});

/**
 * Two of 300 pixels make up an entry, which has to fit on a sheet. If a sheet took three of them
 * and so divided an entry, the six pictures of three entries would need two sheets and not three.
 */
const imageOf = (height: number) => `<Image src="${PICTURE}" height="${height}px" />`;
const HALF = imageOf(300);
const ENTRY = `<CustomListItem><VBox>${HALF}${HALF}</VBox></CustomListItem>`;
/**
 * The second cell moves below the first, as the sheet does not have the 2000 pixels that its
 * column asks for. A row is then as high as an `ENTRY`.
 */
const ROW = `<ColumnListItem>${HALF}${HALF}</ColumnListItem>`;

it.each([
  ['list', `<List>${ENTRY.repeat(3)}</List>`],
  [
    'table with pop-ins',
    `<Table>
      <columns><Column /><Column minScreenWidth="2000px" demandPopin="true" /></columns>
      ${ROW.repeat(3)}
    </Table>`,
  ],
])('prints each entry of a %s on one sheet', async (_kind, content) => {
  const page = await showPage();
  expect(await countSheetsOf(page, content)).toBe(3);
});

/**
 * Two headings follow each other directly, so the outer one has to stay with the inner one as well
 * as with the entry.
 */
const HEADINGS = ['Week 2', 'Tuesday'].map((title) => `<GroupHeaderListItem title="${title}" />`);

it.each([
  ['List', 'CustomListItem', ''],
  ['Table', 'ColumnListItem', '<columns><Column /></columns>'],
])('prints the headings in a %s above their first entry', async (list, item, columns) => {
  const page = await showPage();
  // The entry of 900 pixels leaves no room for one of 500. The headings must move on with that
  // one, which fills the second sheet and sends the last entry to a third. Left behind on the
  // first sheet, they would let both entries of 500 share the second, and the count would be 2.
  const [first, other] = [900, 500].map((height) => `<${item}>${imageOf(height)}</${item}>`);
  const content = [columns, first, ...HEADINGS, other, other].join('');
  // below them, the second entry of the group has no room
  expect(await countSheetsOf(page, `<${list}>${content}</${list}>`)).toBe(3);
});

it('prints what stands side by side in a wide window one below the other', async () => {
  const page = await show({ cards: [], width: 1280 });
  // Of twelve parts, `L6` gives each picture half of the row and `M12` the whole. Side by side
  // they are 600 pixels high, which fits on one sheet. Below each other they are 1200, which takes
  // two.
  const grid = `<l:Grid xmlns:l="kaw.ui.layout" defaultSpan="L6 M12">${imageOf(600).repeat(2)}</l:Grid>`;
  expect(await countSheetsOf(page, grid)).toBe(2);
});

it('prints no more columns than a desktop has, also from a wider window', async () => {
  const page = await show({ cards: [], width: 1600 });
  const grid = `<l:Grid xmlns:l="kaw.ui.layout" defaultSpan="XL3 L6 M12">${HALF.repeat(2)}</l:Grid>`;
  await showView(page, grid, {});
  await layOutForPaper(page);
  const [place, cell] = ['#view .kawUiRespGrid', '#view .kawUiRespGrid > *'];
  const { width } = await boxOf(page.locator(place));
  // Half of the width is what `L6` gives. A quarter would mean that `XL3` of the wide window still
  // holds, and the whole width would be `M12`.
  expect((await boxOf(page.locator(cell).first())).width).toBe(width / 2);
});

it('prints each card with a chart on one sheet', async () => {
  const page = await show({ cards: ['column', 'donut', 'list'] });
  // At 600 pixels or more, two cards do not fit on one sheet. Three sheets then mean that no card
  // was divided.
  await page.addStyleTag({ content: 'main { display: block } .kawFCard { min-height: 600px }' });
  expect(await countSheets(page)).toBe(3);
});

it('prints what follows a box with a list that scrolls below that list', async () => {
  const page = await showPage();
  await showView(
    page,
    `<VBox height="300px"><ScrollContainer height="100%" vertical="true">
      <List items="{/rows}"><StandardListItem title="Lock" /></List>
    </ScrollContainer></VBox>
    <Text id="sum" text="1,250.00" />`,
    LONG,
  );
  await layOutForPaper(page);
  // The box asks for 300 pixels, but its 200 rows need far more. If it kept its height on paper,
  // the sum would be printed in the middle of the rows.
  expect((await boxOf(page.locator('#view--sum'))).top).toBeGreaterThanOrEqual(
    (await boxOf(page.locator('#view li').last())).bottom,
  );
});

it('prints a picture beside a list that scrolls on one sheet, and not as high as that list', async () => {
  const page = await showPage();
  await showView(
    page,
    `<HBox height="300px">
      <Image src="${PICTURE}" height="100%" />
      <ScrollContainer height="100%" vertical="true">
        <List items="{/rows}"><StandardListItem title="Hive" /></List>
      </ScrollContainer>
    </HBox>`,
    LONG,
  );
  await layOutForPaper(page);
  const { height } = await boxOf(page.locator('#view img'));
  // The picture takes its height from the box, which grows with the list on paper. It must stay
  // within the 300 pixels that the box has on the screen.
  expect(height).toBeLessThanOrEqual(300);
});

it('prints all rows of a table that scrolls within a tab', async () => {
  const page = await showPage();
  await showView(
    page,
    `<Page><IconTabBar stretchContentHeight="true"><items><IconTabFilter text="Locks">
      <Table items="{/rows}"><columns><Column /></columns><ColumnListItem><Text text="Lock" /></ColumnListItem></Table>
    </IconTabFilter></items></IconTabBar></Page>`,
    LONG,
  );
  // only then the rows lie on their sheets
  await page.evaluate(() => {
    // The rows are measured by the page itself while `pdf` runs, as the test has no turn at that
    // moment. The answer is kept in the title, where it can still be read afterwards.
    window.matchMedia('print').addEventListener('change', ({ matches }) => {
      const [place, row] = ['.kawMITBContainerContent', 'tbody tr:last-child'].map((part) =>
        document.querySelector(part)!.getBoundingClientRect(),
      );
      // The change back to the screen calls this listener too. It must not overwrite what was
      // measured on paper.
      if (matches) {
        document.title = `${row!.bottom < place!.bottom + 1}`;
      }
    });
  });
  // Ends any emulation, so that `pdf` itself changes the medium and the listener is called.
  await page.emulateMedia({ media: null });
  await page.pdf();
  expect(await page.title()).toBe('true');
});

it('prints all entries of a card that has a height and scrolls, which then is where it was', async () => {
  const page = await show({ cards: ['list'] });
  await page.addStyleTag({ content: '.kawFCard { height: 150px }' });
  const content = page.locator('.kawFCardContent');
  // A place other than the top is needed, or the last expectation would hold even if the position
  // were lost.
  await content.evaluate((element) => element.scrollTo(0, 40));
  await layOutForPaper(page);
  const { bottom } = await boxOf(content);
  // The card's content has to grow around its last entry, although the card was given 150 pixels.
  expect((await boxOf(content.locator('li').last())).bottom).toBeLessThanOrEqual(bottom);

  await page.emulateMedia({ media: 'screen' });
  expect(await content.evaluate((element) => element.scrollTop)).toBe(40);
});

it('prints the whole of a chart that is wider than its place', async () => {
  const page = await showPage();
  // Two charts of 300 pixels share a box of 400, so each gets 200. A chart that kept its width
  // would be cut off.
  const chart = '<viz:VizFrame xmlns:viz="kaw.viz.zt5.controls" width="300px" />';
  await showView(page, `<HBox width="400px">${chart.repeat(2)}</HBox>`, {});
  await layOutForPaper(page);
  expect((await boxOf(page.locator('.kawVizFrame').first())).width).toBe(200);
});

it.each(['<Text text="7" />', '<Input value="7" description="EUR" />'])(
  'prints numbers at the right of their column: %s',
  async (number) => {
    const page = await showPage();
    const row = `<ColumnListItem>${number}</ColumnListItem>`;
    await showView(page, `<Table><columns><Column hAlign="End" /></columns>${row}</Table>`, {});
    await layOutForPaper(page);
    // Measures the characters and not the element around them, because that may fill its column
    // while the text in it still stands at the left.
    const left = await page
      .locator('#view td > :is(.kawMText, .kawMInputBase)')
      .evaluate((cell) => {
        const range = document.createRange();
        range.selectNodeContents(cell);
        return range.getBoundingClientRect().left;
      });
    // The sheet is 800 pixels wide and has a single column here. A short text that starts beyond
    // 650 can only stand at its right.
    expect(left).toBeGreaterThan(650);
  },
);

it.each([
  [
    'a list',
    `<List width="11rem">
      <StandardListItem title="9:30 Confessions" description="Main church" info="Sacristan needed" />
    </List>`,
    '.kawMSLIDiv > div, .kawMSLIInfo',
  ],
  [
    'an entry of a card',
    `<List width="14rem" xmlns:card="kaw.ui.integration.controls">
      <card:ListContentItem title="Featherstonehaugh-Cholmondeley and Sons" description="In the sacristy of the main church"
        info="Waiting for the sacristan" />
    </List>`,
    '.kawUiIntLCI, .kawUiIntLCILines *',
  ],
  [
    'headings, labels, links and texts',
    `<VBox width="6rem">
      <Title text="Main church, sacristy" />
      <Panel headerText="Main church, sacristy" /><List headerText="Main church, sacristy" />
      <Label text="Insured by the house" /><Link text="+44 20 7946 0011" />
      <Text text="Main church, sacristy" wrapping="false" />
      <ObjectIdentifier text="Featherstonehaughs" />
    </VBox>`,
    '.kawMObjectIdentifierText, .kawMTitle, .kawMPanelHdr, .kawMListHdr, .kawMLabel, .kawMLnk, .kawMText',
  ],
  [
    'a field beside wide columns',
    `<Table>
      <columns><Column width="24rem" /><Column width="24rem" /><Column /></columns>
      <ColumnListItem><Text text="Ada" /><Text text="Cello" /><Input value="30 Dec 2026" /></ColumnListItem>
    </Table>`,
    '.kawMPaperText',
  ],
  [
    'amounts with their currency',
    `<VBox width="500px">
      <Table>
        <columns>${'<Column />'.repeat(6)}</columns>
        <ColumnListItem>${'<Input value="1013.5" description="EUR" />'.repeat(6)}</ColumnListItem>
      </Table>
    </VBox>`,
    '.kawMPaperText',
  ],
  [
    'fields that share a row',
    `<HBox width="450px">
      ${'<VBox><Input value="1,250,000.00" description="EUR" /></VBox>'.repeat(3)}
    </HBox>`,
    '.kawMPaperText',
  ],
  [
    'a progress',
    '<ProgressIndicator width="4rem" displayValue="1,250 of 2,000 copies" />',
    '.kawMPI, .kawMPITextRight',
  ],
  [
    'a toolbar',
    `<VBox width="200px">
      <Toolbar height="2rem">
        <Title text="Main church, sacristy" /><Button text="Print" /><Button text="Close" />
        <ObjectNumber number="12,345.50" unit="EUR" />
      </Toolbar>
    </VBox>`,
    '.kawMTB',
  ],
  [
    'a table on half of a sheet',
    `<VBox width="360px">
      <Table>
        <columns>${'<Column />'.repeat(5)}</columns>
        <ColumnListItem>${'<Text text="Featherstonehaugh" maxLines="1" />'.repeat(5)}</ColumnListItem>
      </Table>
    </VBox>`,
    '.kawMListTblCnt, .kawMText',
  ],
  [
    'a strip of facts',
    `<suite:HeaderContainer xmlns:suite="kaw.suite.ui.commons">
      ${'<Title text="September" />'.repeat(12)}
    </suite:HeaderContainer>`,
    '.kawMScrollCont',
  ],
])('prints the whole of %s in a narrow column', async (_kind, content, selector) => {
  const page = await showPage();
  await showView(page, content, {});
  await layOutForPaper(page);
  // An element cuts its content off if that needs more room than it has. Heights get one pixel of
  // tolerance: 21 in a place of 20 passes, 22 does not. The texts are returned instead of their
  // number, so that a failed run names what was cut. A selector without a match gives an empty
  // list too, so a new case needs one that finds its elements.
  const cutOff = () =>
    page
      .locator(selector)
      .evaluateAll((all) =>
        all
          .filter(
            ({ scrollWidth, clientWidth, scrollHeight, clientHeight }) =>
              scrollWidth > clientWidth || scrollHeight > clientHeight + 1,
          )
          .map((text) => text.textContent),
      );
  await expect.poll(cutOff).toEqual([]);
});

it('prints the words and numbers of a table whole beside a long text, and all of very many columns', async () => {
  const page = await showPage();
  // The page goes onto paper first and gets its tables afterwards. They must fit although the
  // medium no longer changes.
  await layOutForPaper(page);
  const showTable = (texts: string[], layout = '') =>
    showView(
      page,
      `<Table ${layout}>
        <columns>${'<Column />'.repeat(texts.length)}</columns>
        <ColumnListItem>${texts.map((text) => `<Text text="${text}" />`).join('')}</ColumnListItem>
      </Table>`,
      {},
    );
  // A line of text is less than 30 pixels high, so a greater height tells that a word or number
  // was broken.
  const heightOf = async (text: string) => (await boxOf(page.getByText(text).first())).height;
  const amounts = Array<string>(5).fill('12,345.50');

  for (const layout of ['', 'fixedLayout="false"']) {
    // One text of 25 sentences competes with five amounts for the width, with either layout of the
    // table. The long text may wrap, the amounts may not.
    await showTable(['Conveyance of the mill meadow '.repeat(25), ...amounts], layout);
    expect(await heightOf('12,345.50')).toBeLessThan(30);
  }

  // Spreading the string gives nine columns with one digit each, so the long name is one of ten.
  await showTable(['Featherstonehaugh', ...'123456789']);
  expect(await heightOf('Featherstonehaugh')).toBeLessThan(30);

  // Back to the screen, so that `layOutForPaper` meets a change of medium again.
  await page.emulateMedia({ media: 'screen' });
  // Five times five amounts make 25 columns, more than fit at full size. The table has to come
  // down to the 800 pixels of the sheet, with one more for rounding.
  await showTable(Array(5).fill(amounts).flat());
  await layOutForPaper(page);
  await expect
    .poll(async () => (await boxOf(page.locator('.kawMListTbl'))).width)
    .toBeLessThan(801);
});

it.each(['ltr', 'rtl'])('prints all of what is far wider than the sheet: %s', async (direction) => {
  const page = await showPage();
  await page.evaluate((dir) => {
    document.documentElement.dir = dir;
  }, direction);
  const row = `<ColumnListItem>${'<Text text="12,345.50" />'.repeat(14)}</ColumnListItem>`;
  await showView(
    page,
    `<Table><columns>${'<Column />'.repeat(14)}</columns>${row}</Table>
    <VBox id="plan" width="2400px"><Text text="Plan" /></VBox>`,
    {},
  );
  // Looks at both sides, because what is too wide reaches out at the right in one direction of
  // writing and at the left in the other. A pixel on each side is left for rounding.
  const isWhole = (selector: string) =>
    page.locator(selector).evaluateAll((all) =>
      all.every((element) => {
        const { left, right } = element.getBoundingClientRect();
        return left > -1 && right < window.innerWidth + 1;
      }),
    );

  await layOutForPaper(page);
  await expect.poll(() => isWhole('#view td, #view--plan')).toBe(true);

  await page.emulateMedia({ media: 'screen' });
  // On the screen the plan must have its exact width again, so nothing of the fitting may remain.
  await expect.poll(async () => (await boxOf(page.locator('#view--plan'))).width).toBe(2400);
});

const PLAN = '<VBox id="plan" width="2400px"><Text text="Plan" /></VBox>';

it.each([PLAN, `<Dialog id="plans">${PLAN}</Dialog>`])(
  'prints texts in their size beside a plan that is far wider than the sheet: %s',
  async (content) => {
    const page = await showPage();
    await showView(page, `<Text id="note" text="Note" />${content}`, {});
    if (content !== PLAN) {
      // A dialog does not show itself, while the plan in the page needs no such step.
      await openById(page, 'plans');
    }
    const note = page.locator('#view--note');
    // The height on the screen is the measure for the one on paper.
    const { height } = await boxOf(note);

    await layOutForPaper(page);
    await expect
      .poll(async () => (await boxOf(page.locator('#view--plan'))).width)
      .toBeLessThan(801);
    // The plan shrinks from 2400 pixels to about 800, a third. If the page were made smaller as a
    // whole, the note would shrink with it, so its height has to be exactly the same.
    expect((await boxOf(note)).height).toBe(height);
  },
);

it.each(['ltr', 'rtl'])(
  'prints a table of many columns beside a text, and not over it: %s',
  async (direction) => {
    const page = await showPage();
    await page.evaluate((dir) => {
      document.documentElement.dir = dir;
    }, direction);
    const row = `<ColumnListItem>${'<Text text="12,345.50" />'.repeat(12)}</ColumnListItem>`;
    const table = `<Table><columns>${'<Column />'.repeat(12)}</columns>${row}</Table>`;
    const text = `<Text id="note" width="12rem" text="${'Note '.repeat(30)}" />`;
    // the text stands at the right
    const parts = direction === 'ltr' ? [table, text] : [text, table];
    await showView(page, `<HBox>${parts.join('')}</HBox>`, {});

    await layOutForPaper(page);
    const [note, amounts] = ['#view--note', '.kawMListTbl'].map((place) => page.locator(place));
    // The difference is positive where the table reaches over the beginning of the text. Less than
    // one pixel is put down to rounding.
    await expect
      .poll(async () => (await boxOf(amounts!)).right - (await boxOf(note!)).left)
      .toBeLessThan(1);
    // The text may give up some of its 12rem, but the table must not get its room by squeezing the
    // text away.
    expect((await boxOf(note!)).width).toBeGreaterThan(90);
  },
);

it('prints columns with widths beside each other, and not over each other', async () => {
  const page = await showPage();
  const day = `<List width="14rem"><StandardListItem title="Conveyance" info="12.50" /></List>`;
  // Both rows ask for 70rem, seven times 10 and five times 14. With 16 pixels to the rem that is
  // 1120, more than the sheet has, so the places have to give way.
  await showView(
    page,
    `<HBox>${'<Text width="10rem" text="1,250,000.00" />'.repeat(7)}</HBox><HBox>${day.repeat(5)}</HBox>`,
    {},
  );
  await layOutForPaper(page);
  // Collects the places whose content is wider than they are, since such content would run over
  // the neighbour.
  const overlaps = await page
    .locator('#view .kawMHBox > *')
    .evaluateAll((all) => all.filter((place) => place.scrollWidth > place.clientWidth + 1).length);
  expect(overlaps).toBe(0);
});

it('prints the words of a plan whole, whose columns share a row', async () => {
  const page = await showPage();
  const texts = ['Occupied', '1.250.000,00'];
  const room = `<VBox width="150px" class="kawUiSmallMargin">
    ${texts.map((text) => `<Text text="${text}" />`).join('')}
  </VBox>`;
  // Fourteen rooms of 150 pixels come to 2100, without their margins. They are squeezed to fit,
  // yet neither the word nor the amount may break.
  await showView(page, `<HBox>${room.repeat(14)}</HBox>`, {});
  await layOutForPaper(page);
  for (const text of texts) {
    expect((await boxOf(page.getByText(text).first())).height).toBeLessThan(30);
  }
});

it('prints the whole text of narrow fields, which then are as before', async () => {
  const page = await showPage();
  const address = 'secretary, treasurer and auditors of the savings club';
  const field = (value: string) => `<Input width="6rem" value="${value}" />`;
  const print = (value: string) => countSheetsOf(page, `<VBox>${field(value).repeat(30)}</VBox>`);
  // The same thirty fields are printed with a long and with a short value. More sheets for the
  // long one show that the fields grow with their text.
  expect(await print(address)).toBeGreaterThan(await print('A'));

  await showView(page, field(address), {});
  const input = page.locator('#view input');
  // The field has the focus before printing, so that the end of the test can tell whether it kept
  // it.
  await input.focus();
  await layOutForPaper(page);
  // The value of a field is not found as text. What this finds is an element that shows the words
  // for the time of printing.
  const text = page.locator('#view').getByText(address);
  const [place, written] = [await boxOf(page.locator('#view .kawMInputBase')), await boxOf(text)];
  expect(await text.evaluate((element) => element.scrollWidth <= element.clientWidth)).toBe(true);
  // The words have to end within the field at the right and at the bottom, or they would lie over
  // what comes next.
  expect([written.right <= place.right, written.bottom <= place.bottom]).toEqual([true, true]);

  await page.emulateMedia({ media: 'screen' });
  // Sent by hand like its counterpart before printing, as the change of medium alone does not
  // bring it. After it the added text must be gone.
  await page.evaluate(() => window.dispatchEvent(new Event('afterprint')));
  expect(await text.count()).toBe(0);
  expect(await holdsFocus(input)).toBe(true);
});

it('prints twelve amounts with their currency side by side, each in one line and no smaller than it needs', async () => {
  const page = await showPage();
  const row = '<Input value="12,345.60" description="EUR" />'.repeat(12);
  await showView(
    page,
    `<Table><columns>${'<Column />'.repeat(12)}</columns><ColumnListItem>${row}</ColumnListItem></Table>`,
    {},
  );
  await layOutForPaper(page);
  expect((await boxOf(page.locator('.kawMPaperText').first())).height).toBeLessThan(30);

  const widthOf = async (part: string) => (await boxOf(page.locator(part).first())).width;
  const column = await widthOf('#view td:has(input)');
  // Guards against shrinking too far. In a column of 60 pixels the field has to be wider than 48.
  expect(await widthOf('#view .kawMInputBase')).toBeGreaterThan(0.8 * column);
});

it('leaves the columns beside a progress their room, however long its text is', async () => {
  const page = await showPage();
  const row = ['5', '5 of 9 or of 10'].map(
    (text) => `<ProgressIndicator displayValue="${text}" />`,
  );
  await showView(
    page,
    `<Table><columns><Column /><Column /></columns><ColumnListItem>${row.join('')}</ColumnListItem></Table>`,
    {},
  );
  await layOutForPaper(page);
  const [short, long] = await page.locator('#view td:has(.kawMPI)').all();
  // One text has a single character, the other fourteen. With 0 digits the widths may differ by
  // less than half a pixel, so the text has no say in the width of its column.
  expect((await boxOf(long!)).width).toBeCloseTo((await boxOf(short!)).width, 0);
});

it.each([
  '<VBox alignItems="End"><Text text="$" /><ObjectNumber number="$" /></VBox>',
  '<HBox justifyContent="End"><Text text="$" /><ObjectStatus text="paid" /></HBox>',
])('prints the first digits of amounts in a narrow cell: %s', async (cell) => {
  const page = await showPage();
  // The space that does not break keeps amount and currency in one piece, which is wider than an
  // eleventh of the sheet. As the cell aligns to its end, what is too much would reach out at the
  // beginning, over the first digits.
  const row = cell.replaceAll('$', '1,128,465.06\u00a0EUR').repeat(11);
  await showView(
    page,
    `<Table><columns>${'<Column />'.repeat(11)}</columns><ColumnListItem>${row}</ColumnListItem></Table>`,
    {},
  );
  await layOutForPaper(page);
  const leftOf = async (part: string) => (await boxOf(page.locator(part).first())).left;
  const edge = await leftOf('#view td:has(.kawMText)');
  // The text must not start to the left of its own cell.
  expect(await leftOf('#view td .kawMText')).toBeGreaterThanOrEqual(edge);
});

it('prints a number and an amount that share a crowded cell apart from each other', async () => {
  const page = await showPage();
  const cell =
    '<HBox justifyContent="SpaceBetween"><Text text="3" /><Text text="1,250.00" /></HBox>';
  await showView(
    page,
    `<Table><columns>${'<Column />'.repeat(14)}</columns><ColumnListItem>${cell.repeat(14)}</ColumnListItem></Table>`,
    {},
  );
  await layOutForPaper(page);
  // Exact, because a 3 could otherwise be found within a longer text.
  const [number, amount] = ['3', '1,250.00'].map((text) => page.getByText(text, { exact: true }));
  // With fourteen columns on 800 pixels, a cell has about 57. Two pixels are the least that keeps
  // 3 and 1,250.00 from being read as one number.
  expect((await boxOf(amount!.first())).left).toBeGreaterThan(
    (await boxOf(number!.first())).right + 2,
  );
});

it('prints the numbers of crowded columns further apart than their groups of digits', async () => {
  const page = await showPage();
  const cells = '<Text text="332 500" />'.repeat(20);
  await showView(
    page,
    `<Table><columns>${'<Column />'.repeat(20)}</columns><ColumnListItem>${cells}</ColumnListItem></Table>`,
    {},
  );
  await layOutForPaper(page);
  const [between, within] = await page.locator('#view td .kawMText').evaluateAll((texts) => {
    // Gives the place of some characters of a cell, from one index up to but without another. In
    // `332 500`, 0 to 1 is the first digit, 3 to 4 the space and 6 to 7 the last digit.
    const edges = ([cell, from, to]: [number, number, number]) => {
      const range = document.createRange();
      range.setStart(texts[cell]!.firstChild!, from);
      range.setEnd(texts[cell]!.firstChild!, to);
      return range.getBoundingClientRect();
    };
    // First the gap from the last digit of one cell to the first digit of the next, then the width
    // of the space inside a number.
    return [edges([1, 0, 1]).left - edges([0, 6, 7]).right, edges([0, 3, 4]).width];
  });
  // The gap has to be more than two and a half times the space, or 332 500 332 500 would read as a
  // single number.
  expect(between).toBeGreaterThan(2.5 * within!);
});

it('prints as many tiles in a row as the window has', async () => {
  const page = await showPage();
  const tiles = '<VBox width="33%"><Text text="Hive" /></VBox>'.repeat(3);
  await showView(page, `<HBox wrap="Wrap" justifyContent="SpaceBetween">${tiles}</HBox>`, {});
  await layOutForPaper(page);
  const [first, last] = [page.getByText('Hive').first(), page.getByText('Hive').last()];
  // Three tiles of 33% leave one percent of the row. If they or the space around them grew a
  // little on paper, the third would wrap and stand lower than the first.
  expect((await boxOf(last)).top).toBe((await boxOf(first)).top);
});

it('prints the fields of several rows below each other', async () => {
  const page = await showPage();
  // The filled field is the second in one row and the first in the other. Widths that followed the
  // content would put the second fields of the two rows at different places.
  const rows = [
    ['', '80.00'],
    ['1,200.00', ''],
  ].map((values) => `<HBox>${values.map((value) => `<Input value="${value}" />`).join('')}</HBox>`);
  await showView(page, `<VBox>${rows.join('')}</VBox>`, {});
  await layOutForPaper(page);
  const fields = page.locator('#view .kawMInputBase');
  // Counted over both rows, 1 and 3 are the second fields of each.
  expect((await boxOf(fields.nth(1))).left).toBe((await boxOf(fields.nth(3))).left);
});

it('prints which choice of an adaptive card is ticked', async () => {
  const page = await show({ cards: ['adaptive-inputs'] });
  await layOutForPaper(page);
  const train = page.getByRole('radio', { name: 'Train', exact: true });
  // With this option a radio button that is there but fully transparent counts as invisible.
  expect(await train.evaluate((radio) => radio.checkVisibility({ opacityProperty: true }))).toBe(
    true,
  );
});

it('prints the number of a tile below a long subtitle', async () => {
  const page = await showPage();
  await showView(
    page,
    `<GenericTile header="Chlorine" subheader="${'Main pool '.repeat(12)}">
      <TileContent><NumericContent value="0.6" /></TileContent>
    </GenericTile>`,
    {},
  );
  await layOutForPaper(page);
  const [tile, number] = [page.locator('.kawMGT'), page.getByText('0.6')];
  // The subtitle repeats its words twelve times and would push the number out of a tile of fixed
  // height. The tile has to end below the number.
  expect((await boxOf(number)).bottom).toBeLessThan((await boxOf(tile)).bottom);
});

it.each(['Panel', 'ScrollContainer'])('prints what a %s scrolls to', async (kind) => {
  const page = await showPage();
  const list = '<List items="{/rows}"><StandardListItem title="Row" /></List>';
  const container = `<${kind} height="100px">${list}</${kind}>`;
  // Within 100 pixels the list would fit on one sheet, with most of its 200 rows missing.
  expect(await countSheetsOf(page, container)).toBeGreaterThan(1);
});

it('prints all entries of a timeline that fits into its page', async () => {
  const page = await showPage();
  // The page gets a height of 400 pixels, which thirty entries exceed. More than one sheet shows
  // that this limit does not hold on paper.
  await page.addStyleTag({ content: '#view { height: 400px }' });
  const entries = '<suite:TimelineItem title="Sold" dateTime="2026-03-14" />'.repeat(30);
  const timeline = `<suite:Timeline growingThreshold="30">${entries}</suite:Timeline>`;
  await showView(page, `<Page xmlns:suite="kaw.suite.ui.commons">${timeline}</Page>`, {});
  expect(await countSheets(page)).toBeGreaterThan(1);
});

it('prints a chart in full screen alone, on one sheet', async () => {
  const page = await showPage();
  await showView(
    page,
    `<suite:ChartContainer xmlns:suite="kaw.suite.ui.commons" showFullScreen="true">
      <suite:ChartContainerContent>
        <viz:VizFrame xmlns:viz="kaw.viz.zt5.controls" />
      </suite:ChartContainerContent>
    </suite:ChartContainer>
    <Text text="{/lines}" />`,
    LONG,
  );
  await page.getByRole('button', { name: 'full screen' }).click();
  await page.locator('.kawSuiteUiCommonsFullScreen .kawVizFrame').waitFor();
  // The text below the chart takes more than one sheet by itself. A single sheet thus proves that
  // it was left out, and that no blank one follows.
  expect(await countSheets(page)).toBe(1);
});

it('prints the columns that a container scrolls to', async () => {
  const page = await showPage();
  const list = '<List items="{/rows}"><StandardListItem title="Row" /></List>';
  const print = (width: string) =>
    countSheetsOf(page, `<ScrollContainer><VBox width="${width}">${list}</VBox></ScrollContainer>`);
  // where something is wider than the paper, the browser makes all smaller
  expect(await print('1300px')).toBeLessThan(await print('100%'));
});

it('prints all steps of a process flow, as large as the sheet allows', async () => {
  const page = await showPage();
  await layOutForPaper(page);
  const measure = async (count: number) => {
    const steps = Array.from({ length: count }, (_, index) => index);
    const lanes = steps.map(
      (id) =>
        `<suite:ProcessFlowLaneHeader laneId="${id}" position="${id}" text="Questionnaire" />`,
    );
    const nodes = steps.map((id) => `<suite:ProcessFlowNode nodeId="${id}" laneId="${id}" />`);
    await showView(
      page,
      `<suite:ProcessFlow xmlns:suite="kaw.suite.ui.commons">
        <suite:lanes>${lanes.join('')}</suite:lanes><suite:nodes>${nodes.join('')}</suite:nodes>
      </suite:ProcessFlow>`,
      {},
    );
    await page.locator('.kawSuiteUiCommonsProcessFlowNode').last().waitFor();
    return page.evaluate(() => document.documentElement.scrollWidth);
  };
  // Eight steps have to shrink until they fit exactly. No part may reach beyond the 800 pixels of
  // the sheet.
  expect(await measure(8)).toBe(800);

  // the browser makes the page smaller for what reaches out of it, but not more than by a third
  const width = await measure(12);
  expect(width).toBeGreaterThan(800);
  // A third more than 800 is about 1067, which leaves a little room below 1080.
  expect(width).toBeLessThan(1080);
});

it('prints all nodes of a network graph, also those that it scrolls to', async () => {
  const page = await showPage();
  await layOutForPaper(page);
  // The nodes form a chain from 1 to 6, too long for the sheet, in a graph of just 100 pixels in
  // height.
  const keys = [1, 2, 3, 4, 5, 6];
  const nodes = keys.map((key) => `<g:Node key="${key}" title="Weir" />`).join('');
  const lines = keys
    .slice(1)
    .map((key) => `<g:Line from="${key - 1}" to="${key}" />`)
    .join('');
  const graph = `<g:Graph xmlns:g="kaw.suite.ui.commons.networkgraph" height="100px">
    <g:nodes>${nodes}</g:nodes><g:lines>${lines}</g:lines>
  </g:Graph>`;
  await showView(page, graph, {});
  const last = await boxOf(page.locator('.kawSuiteUiCommonsNetworkGraph [nodeid="6"]').last());
  const width = await page.evaluate(() => document.documentElement.scrollWidth);
  // The last node does lie beyond the 800 pixels, but the page's own width includes it. The
  // browser then makes the page smaller instead of cutting the node off.
  expect([last.right > 800, last.right <= width]).toEqual([true, true]);
});

it('prints all notes, with their whole text', async () => {
  const page = await showPage();
  const note = '<suite:NoteTakerCard body="{/lines}" />';
  const content = `<suite:NoteTaker xmlns:suite="kaw.suite.ui.commons">${note.repeat(2)}</suite:NoteTaker>`;
  // each takes two sheets
  expect(await countSheetsOf(page, content)).toBeGreaterThan(3);
});

it('prints a long text without a blank sheet, and the footer of its page below it', async () => {
  const page = await showPage();
  const text = '<Panel><Title text="Terms" /><Text text="{/lines}" /></Panel>';
  // The text fills two sheets, so a third would be a blank one.
  expect(await countSheetsOf(page, text)).toBe(2);

  const content = `<TextArea value="{/lines}" />${text}`;
  const footer = '<footer><Toolbar height="500px" /></footer>';
  const sheets = await countSheetsOf(page, `<Page>${content}</Page>`);
  // The footer is 500 pixels high and must add exactly one sheet. Laid over the text it would add
  // none, and repeated on each sheet it would add more.
  expect(await countSheetsOf(page, `<Page>${content}${footer}</Page>`)).toBe(sheets + 1);
});

it.each([
  ['screen', '<Text text="{/lines}" textAlign="End" />'],
  ['print', '<TextArea value="{/lines}" width="3rem" />'],
] as const)('has a label beside the beginning of a long text: %s, %s', async (media, field) => {
  const page = await showPage();
  await showView(
    page,
    `<form:SimpleForm xmlns:form="kaw.ui.layout.form" layout="ResponsiveGridLayout">
      <Label text="Statement" />${field}
    </form:SimpleForm>`,
    LONG,
  );
  // Here the medium alone is switched, without the event before printing, so that both cases take
  // the same path.
  await page.emulateMedia({ media });
  const label = await boxOf(page.locator('#view label'));
  const text = await boxOf(page.locator('#view :is(.kawMText, .kawMTextArea)'));
  // The field has ninety lines. A label that was centred beside it, or put at its end, would be
  // far more than 20 pixels from its top.
  expect(Math.abs(label.top - text.top)).toBeLessThan(20);
  expect(text.right).toBeLessThan(300);
});

/** What an application's own styles may say of its page. */
const PAGE_STYLES = ['display: block', 'display: flex; height: 100vh; overflow: hidden'];

it.each(PAGE_STYLES)('prints open dialogs one by one, then the page: %s', async (style) => {
  const page = await showPage();
  // The second style gives the page the height of the window and hides the rest, which on paper
  // would cut off what follows the first sheet.
  await page.addStyleTag({ content: `html, body { ${style} }` });
  await showView(
    page,
    `<Text text="Page" />
    <Dialog id="form"><Text text="Form" /></Dialog>
    <Dialog id="question"><Text text="Save?" /></Dialog>`,
    {},
  );
  await openById(page, 'form');
  await openById(page, 'question');
  await page.getByText('Save?').waitFor();
  // One sheet for each of the two open dialogs and one for the page.
  expect(await countSheets(page)).toBe(3);

  await layOutForPaper(page);
  expect(await page.locator('.kawUiBLy').filter({ visible: true }).count()).toBe(0);
});

it.each([
  '<ComboBox id="field"><core:Item text="Ada" /></ComboBox>',
  '<Select id="field"><core:Item text="Ada" /></Select>',
  '<Input id="field" valueState="Error" valueStateText="Ada" />',
  '<TimePicker id="field" valueState="Error" valueStateText="Ada" />',
])('prints nothing over the page that a field shows while it is used: %s', async (field) => {
  const page = await showPage();
  await showView(page, field, {});
  await page.locator('#view').locator('input, [role=combobox]').first().focus();
  // This key opens the list of the fields that have one.
  await page.keyboard.press('F4');
  const shown = page.locator('#kaw-ui-static').getByText('Ada').filter({ visible: true });
  // What the field shows must have been seen first, otherwise finding none of it on paper would
  // prove nothing.
  await shown.first().waitFor();

  await layOutForPaper(page);
  expect(await shown.count()).toBe(0);
});

it('prints a list in full strength while it loads', async () => {
  const page = await showPage();
  await showView(page, '<List busy="true" busyIndicatorDelay="0" />', {});
  const layer = page.locator('#view .kawUiBlockLayerBusy');
  // Without a delay the layer comes at once. It is still awaited, so that its absence below is due
  // to the paper and not to measuring too early.
  await layer.waitFor();

  await layOutForPaper(page);
  expect(await layer.isVisible()).toBe(false);
});
