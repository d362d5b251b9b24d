/** What a setting of a control promises, a person sees. */
import { expect, it } from 'vitest';
import { boxOf, useGallery } from './gallery.ts';
import { showPage, showView } from './view.ts';

// Draws small views and checks what can be seen of them, by comparing screenshots or by measuring
// boxes. The first test walks through a table of settings and shows one view per value, each
// replacing the one before. The others use controls as a person would, with wheel, keys and mouse,
// and then compare the edges of elements. Where the page needs time to settle, the measurement is
// polled; where a single reading is taken, the position has to be right at once.
useGallery();

/** The place in the view where the setting is written. */
const HERE = '@';

/**
 * Three cells a row, to match the three columns of both tables that use it.
 */
const ROWS = `<items>
  <ColumnListItem><Text text="Chair" /><Text text="12" /><Text text="L" /></ColumnListItem>
  <ColumnListItem><Text text="Table" /><Text text="45" /><Text text="XL" /></ColumnListItem>
</items>`;
/**
 * The inside of an opening tag, without its brackets. The table that uses it states a width of
 * 700px, less than the 900px demanded here, so both of these columns move into the rows, where
 * popinLayout has something to arrange.
 */
const POPPED_IN = 'Column demandPopin="true" minScreenWidth="900px"';
/**
 * Also without brackets, so that a setting can be added behind it or left out: one entry sets the
 * tab itself, another the header around it.
 */
const TAB = 'IconTabFilter icon="kaw-icon://add" text="Orders" count="3"';

/** For each setting its values, and what it is set on. */
const SETTINGS: Record<string, [values: string[], markup: string]> = {
  'backgroundDesign of lists': [
    ['Solid', 'Transparent', 'Translucent'],
    `<List @><StandardListItem title="Chair" /></List>`,
  ],
  'showSeparators of lists': [
    ['All', 'Inner', 'None'],
    `<List @><StandardListItem title="Chair" /><StandardListItem title="Table" /></List>`,
  ],
  'showSeparators of tables': [
    ['All', 'Inner', 'None'],
    `<Table @><columns><Column /><Column /><Column /></columns>${ROWS}</Table>`,
  ],
  popinLayout: [
    ['Block', 'GridSmall', 'GridLarge'],
    `<Table contextualWidth="700px" @><columns>
      <Column />
      <${POPPED_IN}><Text text="Price" /></Column><${POPPED_IN}><Text text="Size" /></Column>
    </columns>${ROWS}</Table>`,
  ],
  sortIndicator: [
    ['None', 'Ascending', 'Descending'],
    `<Table><columns><Column @><Text text="Name" /></Column></columns></Table>`,
  ],
  infoStateInverted: [
    ['true', 'false'],
    `<List><StandardListItem title="Chair" info="Sold" @ /></List>`,
  ],
  iconInset: [
    ['true', 'false'],
    `<List><StandardListItem title="Chair" icon="kaw-icon://add" @ /></List>`,
  ],
  highlight: [
    ['None', 'Success', 'Indication01', 'Indication13', 'Indication20'],
    `<List><StandardListItem title="Chair" @ /></List>`,
  ],
  'state of a status': [
    ['None', 'Success', 'Indication01', 'Indication13', 'Indication20'],
    `<ObjectStatus text="Sold" @ />`,
  ],
  'design of a tab': [
    ['Vertical', 'Horizontal'],
    `<IconTabHeader><items><${TAB} @ /></items></IconTabHeader>`,
  ],
  tabDensityMode: [
    ['Cozy', 'Compact'],
    `<IconTabHeader @><items><${TAB} /></items></IconTabHeader>`,
  ],
  badgeIconColor: [['Accent1', 'Accent6'], `<Avatar initials="AB" badgeIcon="kaw-icon://add" @ />`],
  badgeStyle: [
    ['Default', 'Attention'],
    `<Button text="Save" @><customData><BadgeCustomData value="3" /></customData></Button>`,
  ],
  valueState: [['None', 'Success', 'Information', 'Error'], `<RadioButton text="Train" @ />`],
  'design of a toolbar': [['Auto', 'Info', 'Solid'], `<Toolbar @><Text text="Orders" /></Toolbar>`],
  'textAlign of a select': [
    ['Begin', 'Center', 'End'],
    `<Select width="20rem" @><core:Item text="One" /></Select>`,
  ],
  floatingFooter: [
    ['true', 'false'],
    `<Page @><footer><Toolbar><Button text="Save" /></Toolbar></footer></Page>`,
  ],
};

it('shows each value of a setting in its own way', async () => {
  const page = await showPage();
  const alike: string[] = [];
  for (const [name, [values, markup]] of Object.entries(SETTINGS)) {
    // Starts afresh for each setting: only values of the same setting must differ, while two
    // settings may well share a picture.
    const seen = new Map<string, string>();
    for (const value of values) {
      // The first word of the key is the attribute; the words behind it only keep keys apart, as
      // for the separators of lists and of tables. "state of a status" with Success gives
      // <ObjectStatus text="Sold" state="Success" />. Only the first mark would be replaced, so
      // each markup holds just one.
      await showView(page, markup.replace(HERE, `${name.split(' ')[0]}="${value}"`), {});
      // A string, because a Map compares buffers by identity and would never find two equal
      // pictures.
      const picture = (await page.screenshot()).toString('base64');
      if (seen.has(picture)) {
        // Gathers pairs instead of stopping, so one run reports every value that looks like an
        // earlier one.
        alike.push(`${name}: ${seen.get(picture)} and ${value}`);
      }
      seen.set(picture, value);
    }
  }
  expect(alike).toEqual([]);
});

it('keeps the parts of a list in view that are to stay there, one below the other', async () => {
  const page = await showPage();
  const items = `items="{path: '/rows', sorter: {path: 'kind', group: true}}"`;
  // Twenty rows of each kind. The sorter puts New before Old, although the data has them the other
  // way round.
  const rows = Array.from({ length: 40 }, (_, index) => ({ kind: index < 20 ? 'Old' : 'New' }));
  await showView(
    page,
    `<ScrollContainer id="place" height="20rem" vertical="true">
      <Table ${items} sticky="GroupHeaders,HeaderToolbar,InfoToolbar,ColumnHeaders">
        <headerToolbar><Toolbar><Title text="Orders" /></Toolbar></headerToolbar>
        <infoToolbar><Toolbar><Text text="All countries" /></Toolbar></infoToolbar>
        <columns><Column><Text text="Kind" /></Column></columns>
        <ColumnListItem><Text text="{kind}" /></ColumnListItem>
      </Table>
    </ScrollContainer>`,
    { rows },
  );

  const place = page.locator('#view--place');
  await place.hover();
  await page.mouse.wheel(0, 400);
  // The wheel takes effect after the call returns, so the boxes are measured only once the
  // container has really scrolled.
  await expect.poll(() => place.evaluate((element) => element.scrollTop)).toBe(400);

  const { top } = await boxOf(place);
  // In the order in which they have to stick, from top to bottom. The first exact "New" is the
  // header of the first group, ahead of the cells with the same text.
  const areas = ['Orders', 'All countries', 'Kind', 'New'].map((text) =>
    page.getByText(text, { exact: true }).first(),
  );
  const tops = await Promise.all(areas.map(async (area) => (await boxOf(area)).top - top));
  // Sorts a copy, since sort changes its array and the comparison would otherwise hold for any
  // order.
  expect(tops).toEqual([...tops].sort((a, b) => a - b));
  expect(tops[0]).toBeGreaterThanOrEqual(0);
  // All four have to be stacked in the upper part of the container. A header that had scrolled
  // along would lie some 400 pixels higher, above the container's top edge.
  expect(tops[3]).toBeLessThan(170);

  await page.getByRole('row').last().focus();
  // The header of the Old group. Ten steps up from the last row stay among its twenty rows, so it
  // is this header that could cover the focused one.
  const header = page.locator('.kawMGHLICell').last();
  // How many pixels of the focused row lie under the header; negative when there is space between
  // them.
  const hidden = async () =>
    (await boxOf(header)).bottom - (await boxOf(page.locator(':focus'))).top;
  for (let step = 0; step < 10; step += 1) {
    await page.keyboard.press('ArrowUp');
    // Less than two pixels of overlap are accepted. The shorter timeout replaces the two minutes
    // of the configuration, so that a row that stays covered fails soon.
    await expect.poll(hidden, { timeout: 5000 }).toBeLessThan(2);
  }
});

// The same list in two scrolling surroundings, since the header may stick to the page or to the
// content of a panel.
it.each([
  ['the page itself', (list: string) => list],
  ['a panel', (list: string) => `<Panel height="20rem">${list}</Panel>`],
])('keeps the focused row clear of what sticks where %s scrolls', async (_, within) => {
  const page = await showPage();
  await showView(
    page,
    within(`<List id="list" headerText="Orders" sticky="HeaderToolbar" items="{/rows}">
      <StandardListItem title="{number}" />
    </List>`),
    { rows: Array.from({ length: 60 }, (_, number) => ({ number })) },
  );
  await page.locator('#view--list .kawMLIB').last().focus();
  // Thirty of sixty rows are enough to bring the focus up to the header, after which each step has
  // to scroll. The header is measured anew each time because it can move with the page.
  for (let step = 0; step < 30; step += 1) {
    await page.keyboard.press('ArrowUp');
    const header = await boxOf(page.locator('#view--list-header'));
    expect((await boxOf(page.locator(':focus'))).top).toBeGreaterThan(header.bottom - 2);
  }
});

it('shows the values of a slider above its handles', async () => {
  const page = await showPage();
  await showView(
    page,
    '<VBox height="5rem" /><RangeSlider value="30" value2="60" showAdvancedTooltip="true" />',
    {},
  );
  await page.getByRole('slider').first().focus();
  await page.keyboard.press('ArrowRight');

  // Horizontal centres, rounded so that fractions of a pixel do not count.
  const centres = async (selector: string) => {
    const boxes = await page.locator(selector).all();
    return Promise.all(
      boxes.map(async (box) => {
        const { left, right } = await boxOf(box);
        return Math.round((left + right) / 2);
      }),
    );
  };
  await expect
    .poll(async () => {
      const handles = await centres('.kawMSliderHandle');
      // Pairs tooltips and handles by their order in the document. The expected two zeros also
      // demand that both tooltips exist; as long as there are none, the list is empty and polling
      // goes on.
      return (await centres('.kawMSliderTooltip')).map((centre, index) => centre - handles[index]!);
    })
    .toEqual([0, 0]);
});

it('keeps the handle of a slider at the mouse on a page that is zoomed in', async () => {
  const page = await showPage();
  await page.evaluate(() => {
    document.documentElement.style.zoom = '1.5';
  });
  await showView(page, '<Slider value="20" />', {});

  const handle = page.getByRole('slider');
  const start = await boxOf(handle);
  await page.mouse.move(start.left + start.width / 2, start.top + start.height / 2);
  await page.mouse.down();
  // Three moves instead of one jump, with the button still down while the handle is measured.
  await page.mouse.move(start.left + start.width / 2 + 300, start.top, { steps: 3 });
  // Mouse and box use the same coordinates, so 300 pixels of mouse should give about 300 of
  // handle; ten are left for rounding to a step. If the way were divided by the zoom of 1.5, the
  // handle would go only 200.
  await expect.poll(async () => (await boxOf(handle)).left - start.left).toBeGreaterThan(290);
});

it.each(['slide', 'fade', 'flip', 'door'])('moves from page to page: %s', async (transition) => {
  const page = await showPage();
  await showView(page, '<NavContainer id="nav"><Page /><Page id="next" /></NavContainer>', {});

  const steps = await page.evaluate(async (name) => {
    const NavContainer = kaw.ui.requireSync('kaw/m/NavContainer');
    const nav = NavContainer.getElementById('view--nav') as InstanceType<typeof NavContainer>;
    const moving = new Set<string>();
    // Listens before the navigation starts, so that its end cannot be missed.
    const isOver = new Promise<string>((resolve) => {
      nav.attachAfterNavigate(() => resolve('over'));
    });
    nav.to('view--next', name);
    const frame = () => new Promise((resolve) => requestAnimationFrame(resolve));
    // Looks once per frame until the event has come. All of this runs in the page, since a call
    // from the test for each frame could miss a short animation. A frame resolves with a
    // timestamp, which never equals "over".
    while ((await Promise.race([isOver, frame()])) !== 'over') {
      for (const animation of document.getAnimations()) {
        moving.add((animation.effect as KeyframeEffect).target!.id);
      }
    }
    return moving.size;
  }, transition);
  // The page that leaves and the page that arrives. A set of ids counts each of them once, however
  // many frames or animations it has.
  expect(steps).toBe(2);
});

it('shows where a dragged row would land', async () => {
  const page = await showPage();
  await showView(
    page,
    `<List id="list" xmlns:dnd="kaw.ui.core.dnd">
      <dragDropConfig>
        <dnd:DragInfo sourceAggregation="items" />
        <dnd:DropInfo targetAggregation="items" dropPosition="OnOrBetween" />
      </dragDropConfig>
      <items><StandardListItem title="Chair" /><StandardListItem title="Table" /></items>
    </List>`,
    {},
  );

  const [chair, table] = await Promise.all(
    ['Chair', 'Table'].map((text) => boxOf(page.locator('li', { hasText: text }))),
  );
  await page.mouse.move(chair.left + 50, chair.top + 20);
  await page.mouse.down();
  const pictures = new Set<string>();
  // Close to the upper edge, inside the row and close to the lower edge, which stand for dropping
  // before, on and after it.
  for (const down of [2, 20, table.height - 2]) {
    await page.mouse.move(table.left + 60, table.top + down, { steps: 3 });
    // Taken while the button is down, as the mark is there only during the drag. Positions that
    // look alike would leave fewer than three pictures in the set.
    pictures.add((await page.screenshot()).toString('base64'));
  }
  await page.mouse.up();
  expect(pictures.size).toBe(3);
});

it('gives a form its place in a grid once a record is picked, and its neighbour that place after', async () => {
  const page = await showPage();
  await showView(
    page,
    `<l:Grid xmlns:l="kaw.ui.layout" defaultSpan="M6">
      <CheckBox id="picked" selected="{/isPicked}" text="Pick" />
      <Input id="form" visible="{/isPicked}" />
      <Button id="save" text="Save" />
    </l:Grid>`,
    { isPicked: false },
  );
  const picked = page.locator('#view--picked');
  const form = page.locator('#view--form');
  const save = page.locator('#view--save');
  // Six of twelve columns each put two controls in a row. While the input is invisible, the button
  // stands beside the checkbox, and its left edge is the one that the input has to take over.
  const beside = (await boxOf(save)).left;

  await picked.click();
  await form.waitFor();
  expect((await boxOf(form)).left).toBe(beside);
  await picked.click();
  // Waits until the input is gone from the document, because the button can move back only then.
  await form.waitFor({ state: 'detached' });
  expect((await boxOf(save)).left).toBe(beside);
});

it('leaves the field of a form in its column where its label is hidden', async () => {
  const page = await showPage();
  await showView(
    page,
    `<f:SimpleForm xmlns:f="kaw.ui.layout.form" editable="true" layout="ResponsiveGridLayout">
      <Label text="Street" /><Input id="street" />
      <Label text="Floor" visible="false" /><Input id="floor" />
    </f:SimpleForm>`,
    {},
  );
  const [street, floor] = [page.locator('#view--street'), page.locator('#view--floor')];
  await floor.waitFor();
  // The hidden label must still count for the layout; otherwise the second field could begin
  // further left than the first.
  expect((await boxOf(floor)).left).toBe((await boxOf(street)).left);
});
