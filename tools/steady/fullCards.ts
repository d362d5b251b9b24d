/** A card of each type that uses the keys which the examples leave out, with one text in all places. */

export const DAY = '2027-01-12';

/** What the cards find in "data.json". */
export function fullData(text: string) {
  // The entries start at 10, 11 and 12 o'clock. The index is the second digit of the hour, so
  // there can be no more than ten of them. The filters name `row1` and `row2`, so these keys have
  // to exist.
  const rows = [12, 47, 80].map((amount, index) => ({
    key: `row${index}`,
    text,
    amount,
    start: `${DAY}T1${index}:00:00Z`,
  }));
  return { text, rows };
}

/**
 * The card sections by name. `path` is where the text is bound to, and `rowPath` where it is within
 * an entry of the data.
 */
export function fullCards(path = '/text', rowPath = 'text'): Record<string, object> {
  // With the default path this is the binding `{/text}`, so the sections hold no text themselves:
  // it comes from the data.
  const text = `{${path}}`;
  // The sections share these objects. Whoever writes into the footer of one changes that of the
  // others; copy a section before changing it.
  const common = {
    configuration: configuration(text),
    data: { request: { url: 'data.json' } },
    header: header(text),
    footer: { actionsStrip: actionsStrip(text), paginator: { pageSize: 2 } },
  };
  // The rows become the data of the content, so that `ofRow`, `{text}` by default, is read within
  // each entry.
  const rows = { data: { path: '/rows' } };
  const ofRow = `{${rowPath}}`;

  // What follows `common` wins, so the chart has the numeric header in place of the plain one. The
  // object and the calendar get no `rows`, as they bind their lists to `/rows` themselves. The
  // content of the adaptive card follows neither `path` nor `rowPath`.
  return {
    list: { ...common, type: 'List', content: { ...rows, ...list(ofRow) } },
    table: { ...common, type: 'Table', content: { ...rows, ...table(ofRow) } },
    object: { ...common, type: 'Object', content: object(path, ofRow) },
    timeline: { ...common, type: 'Timeline', content: { ...rows, ...timeline(ofRow) } },
    calendar: { ...common, type: 'Calendar', content: calendar(text, ofRow) },
    chart: {
      ...common,
      type: 'Analytical',
      header: numericHeader(text),
      content: { ...rows, ...chart(text, ofRow) },
    },
    adaptive: { ...common, type: 'AdaptiveCard', content: ADAPTIVE },
    page: { ...common, type: 'WebPage', content: { src: `https://pages.example/?${text}` } },
    widget: { ...common, type: 'Lumidra', content: { story: text, actions: actions(text) } },
  };
}

// around the content

function configuration(text: string) {
  // Two filters share this item. Its title is always `{text}`, so `rowPath` does not reach it.
  const item = { path: '/rows', template: { key: '{key}', title: '{text}' } };
  const data = { request: { url: 'data.json' } };

  return {
    parameters: { size: { value: 3 } },
    destinations: { shop: { name: 'Shop', defaultUrl: 'https://shop.example' } },
    actionHandlers: { submit: { url: '{{destinations.shop}}/orders', parameters: { text } } },
    messages: { noData: { type: 'NoEntries', title: text } },
    filters: {
      search: { type: 'Search', label: 'Search' },
      row: { type: 'Select', value: 'row1', item, data },
      other: { type: 'ComboBox', selectedKey: 'row2', item, data },
      days: { type: 'DateRange', value: { option: 'date', values: [DAY] } },
    },
  };
}

function header(text: string) {
  return {
    title: text,
    subTitle: `On ${text} and ${text}`,
    status: { text },
    icon: { src: 'kaw-icon://cart', alt: text },
    banner: [{ text }],
    actions: actions(text),
  };
}

function numericHeader(text: string) {
  // The bullet shows the amount of the first entry, 12, against a target of 50. Its path is
  // absolute, so `path` does not change it.
  const chart = { type: 'Bullet', value: '{/rows/0/amount}', target: 50, displayValue: text };
  return { ...header(text), type: 'Numeric', ...indicators(text), unitOfMeasurement: text, chart };
}

/**
 * Both the numeric header and the `NumericData` item of the object take these keys.
 */
function indicators(text: string) {
  return {
    mainIndicator: { number: text, unit: text, trend: 'Up', state: 'Good' },
    sideIndicators: [{ title: text, number: text, unit: text }],
    details: text,
  };
}

function actionsStrip(text: string) {
  // The text reaches the child in two ways: as the parameter `given`, which its subtitle shows,
  // and as the data `handed`, which its only item reads. The names have to agree on both sides.
  // The backslashes set the braces of that item apart from a plain binding, as the manifest lies
  // within that of the outer card.
  const child = {
    manifest: {
      'kaw.app': { id: 'full.child', type: 'card' },
      'kaw.card': {
        type: 'Object',
        configuration: { parameters: { given: { value: '' } } },
        header: { title: text, subTitle: '{{parameters.given}}' },
        content: { groups: [{ items: [{ value: '\\{handed>/text\\}' }] }] },
      },
    },
    parameters: { given: text },
    data: { handed: { text } },
  };
  return [
    { text, tooltip: text, actions: [{ type: 'Submit' }] },
    { type: 'Link', text, actions: [{ type: 'ShowCard', parameters: child }] },
    { type: 'Label', text },
  ];
}

/**
 * Callers hand over a binding, so the address to which an action leads is the text from the data
 * as well.
 */
function actions(url: string) {
  return [{ type: 'Navigation', parameters: { url } }];
}

// contents

function list(text: string) {
  const bars = [{ value: '{amount}', displayValue: text, legendTitle: text }];
  // `maxItems` comes to 3, as many as `fullData` has rows. Ordered by falling amount, they come as
  // 80, 47 and 12.
  return {
    maxItems: '{{parameters.size}}',
    group: { title: text, order: { path: 'amount', dir: 'DESC' } },
    item: {
      title: text,
      description: { value: text, visible: true },
      highlight: 'Success',
      highlightText: text,
      icon: { initials: 'AB', alt: text },
      info: { value: text, state: 'Error', showStateIcon: true },
      attributes: [{ value: text }],
      chart: { type: 'StackedBar', displayValue: text, bars },
      actionsStrip: [{ text, actions: [{ type: 'Custom', parameters: { text } }] }],
      actions: actions(text),
    },
  };
}

function table(text: string) {
  // Each column has another of the optional keys. The last one takes the amount as a percentage,
  // so the amounts in `fullData` have to stay between 0 and 100.
  const columns = [
    { title: 'Name', value: text, identifier: true, additionalText: text },
    { title: 'Link', value: text, actions: actions(text) },
    { title: 'Old link', value: text, url: text },
    { title: 'State', value: text, state: 'Warning' },
    { title: 'Icon', icon: { initials: 'AB', alt: text } },
    { title: 'Done', progressIndicator: { percent: '{amount}', text } },
  ];
  return { row: { columns, highlight: 'Error', actions: actions(text) } };
}

function object(path: string, ofRow: string) {
  // The function takes the path and not the finished binding, as the expression below needs it in
  // the form `${/text}`.
  const text = `{${path}}`;
  // Repeats the template for each row; what is bound in it is read within the row, hence `ofRow`
  // there and `text` elsewhere.
  const each = (template: object) => ({ path: '/rows', template });
  // The second item is an expression: the path `/text` makes it `{= '(' + ${/text} + ')' }`, which
  // shows the text `a` as `(a)`.
  const shown = [
    { label: text, value: text, tooltip: text, icon: { initials: 'AB', alt: text } },
    { value: `{= '(' + \${${path}} + ')' }`, maxLines: 2 },
    { value: text, actions: actions(text) },
    { type: 'link', value: text, url: text },
    { type: 'Status', value: text, state: 'Success' },
    { type: 'NumericData', ...indicators(text) },
    { type: 'RatingIndicator', value: 3, maxValue: 5 },
    { type: 'IconGroup', ...each({ icon: { initials: 'AB', alt: ofRow } }) },
    { type: 'ButtonGroup', ...each({ text: ofRow, actions: actions(ofRow) }) },
    { type: 'Image', src: 'https://images.example/a.png', alt: text, overlay: { title: text } },
  ];
  // The inputs have a group of their own. The choices of the last one are the three rows, by their
  // keys.
  const fields = [
    { id: 'line', type: 'Input', label: text, value: text, placeholder: text },
    { id: 'note', type: 'TextArea', value: text, validations: [{ minLength: 1, message: text }] },
    { id: 'row', type: 'ComboBox', item: each({ key: '{key}', title: ofRow }) },
  ];
  return { groups: [{ title: text, items: shown }, { items: fields }] };
}

function timeline(value: string) {
  const texts = { title: { value }, description: { value }, owner: { value } };
  // The time comes from the row and not from the text, so it stays a proper date whatever the text
  // is.
  return { item: { ...texts, dateTime: { value: '{start}' }, actions: actions(value) } };
}

function calendar(text: string, ofRow: string) {
  // Each entry ends when it starts, as the rows have no other time.
  const dates = { startDate: '{start}', endDate: '{start}', type: 'Type01' };
  const each = (template: object) => ({ path: '/rows', template });
  // The date is noon of `DAY`, the day on which the rows start, so the entries fall on the chosen
  // day.
  return {
    date: `${DAY}T12:00:00Z`,
    noItemsText: text,
    item: each({ ...dates, title: ofRow, text: ofRow, actions: actions(ofRow) }),
    specialDate: each({ ...dates, tooltip: ofRow }),
    legendItem: each({ text: ofRow, type: 'Type01' }),
  };
}

function chart(text: string, ofRow: string) {
  // The feeds refer to the dimensions and measures by `name`, so `Row`, `Kind` and `Amount` have
  // to be the same in both. With one text in all rows, `Kind` has a single value, and the keys in
  // `Row` tell the three amounts apart.
  return {
    chartType: 'stacked_bar',
    chartProperties: {
      title: { visible: true, text },
      valueAxis: { title: { visible: true, text } },
      plotArea: { dataLabel: { visible: true } },
    },
    dimensions: [
      { name: 'Row', value: '{key}', displayValue: ofRow },
      { name: 'Kind', value: ofRow },
    ],
    measures: [{ name: 'Amount', value: '{amount}' }],
    feeds: [
      { uid: 'categoryAxis', type: 'Dimension', values: ['Row'] },
      { uid: 'color', type: 'Dimension', values: ['Kind'] },
      { uid: 'valueAxis', type: 'Measure', values: ['Amount'] },
    ],
    actions: actions(text),
  };
}

/** The templates of such a payload read the card's data alone. */
const ofData = (name: string) => `\${${name}}`;
/**
 * One object for all calls, so it must not be written into. `ofData('text')` gives `${text}`,
 * which is read from the top of the data, but within the block with `$data` from each row: that
 * block comes three times.
 */
const ADAPTIVE = {
  type: 'AdaptiveCard',
  version: '1.6',
  body: [
    { type: 'TextBlock', text: ofData('text') },
    {
      type: 'Carousel',
      timer: 5000,
      pages: [1, 2].map(() => ({
        type: 'CarouselPage',
        items: [{ type: 'TextBlock', text: ofData('text') }],
      })),
    },
    { type: 'TextBlock', $data: ofData('rows'), text: `On ${ofData('text')}` },
    { type: 'FactSet', facts: [{ title: ofData('text'), value: ofData('text') }] },
    { type: 'Input.Text', id: 'line', label: ofData('text'), value: ofData('text') },
    { type: 'Input.ChoiceSet', id: 'one', choices: [{ title: ofData('text'), value: 'a' }] },
  ],
  actions: [{ type: 'Action.OpenUrl', title: ofData('text'), url: ofData('text') }],
};
