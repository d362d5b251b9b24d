/** Finds the elements of a graph by what the user types, and proposes them. */
import ignoringCase from '../../../../../base/strings/ignoringCase.ts';
import { SuggestionItem } from '../../../../../m/SuggestionItem.ts';
import { CustomData } from '../../../../../ui/core/CustomData.ts';
import { Filter } from '../../../../../ui/model/Filter.ts';
import { JSONModel } from '../../../../../ui/model/json/JSONModel.ts';
import type { ListBinding } from '../../../../../ui/model/ListBinding.ts';
import getText from '../../util/getText.ts';
import type { Graph } from '../Graph.ts';
import type { Group } from '../Group.ts';
import type { Line } from '../Line.ts';
import type { Node } from '../Node.ts';
import Utils from '../Utils.ts';

/**
 * Fills the search field of a graph with suggestions and turns a submitted search into a
 * selection. The suggestions are plain records in a JSON model bound to the field; typing only
 * filters that binding, and the list is built anew when it is marked as outdated. Typing and
 * submitting each fire a preventable event of the graph first, so that the application can take
 * over. A submitted search looks through the graph's elements themselves, not through the
 * suggestions: nodes first, then lines, then groups.
 */
type Kind = 'node' | 'line' | 'group';

interface Suggestion {
  text: string;
  key: string;
  description?: string;
  icon?: string;
  type?: Kind;
}

/**
 * One limit for nodes, lines and groups together, as they share one list in the model.
 */
const SIZE_LIMIT = 10000;
/**
 * Cuts only the text shown for nodes and groups. A chosen suggestion is found by its key, so the
 * cut text need not equal the title.
 */
const LONGEST_TITLE = 50;
/** On the last suggestion of its kind: the style sheet draws a line below it. */
const LAST_OF_KIND = 'last-of-kind';

export class Search {
  readonly #graph: Graph;
  /**
   * Made by the first `#show` and kept from then on. Later calls replace its data only, so the
   * binding and its template are set up once.
   */
  #model: JSONModel | undefined;
  /** The graph has changed since the suggestions were made. */
  #isOutdated = true;

  constructor(graph: Graph) {
    this.#graph = graph;
  }

  /** The suggestions follow the graph when the user types again: they are many. */
  update(): void {
    this.#isOutdated = true;
  }

  /** Whatever can be found. */
  #suggestAll(): Suggestion[] {
    const graph = this.#graph;
    // `toSorted` gives a copy, so the graph's own order of nodes isn't touched.
    const nodes = graph.getNodes().toSorted((a, b) => compare(a.getTitle(), b.getTitle()));
    const lines = graph.getLines().filter(isFindable).toSorted(compareLines);
    const groups = graph
      .getGroups()
      .filter((group) => !group._isEmpty())
      .toSorted((a, b) => compare(a.getTitle(), b.getTitle()));

    // Each kind stays in one block. `markLastOfKind` relies on this, as it compares an item only
    // with its neighbour.
    return [
      ...nodes.map((node) => ({ ...describe('node', node), icon: node.getIcon() })),
      ...lines.map((line) => ({
        text: line._createSuggestionHelpText(),
        key: line._getLineId(),
        type: 'line' as const,
        description: `(${getText('NETWORK_GRAPH_LINE')})`,
      })),
      ...groups.map((group) => describe('group', group)),
    ];
  }

  /** Proposes what the application gives. */
  setItems(items: SuggestionItem[]): void {
    // The graph's own suggestions are replaced here, so they must be built again the next time
    // `suggest` is not prevented.
    this.#isOutdated = true;
    // A filter left from an earlier term would hide items that the application has chosen.
    this.#filter([]);
    this.#show(
      items.map((item) => ({
        text: item.getText(),
        icon: item.getIcon(),
        key: item.getKey() ?? '',
        description: item.getDescription(),
      })),
    );
  }

  suggest(term: string): void {
    const graph = this.#graph;
    const { searchField } = graph._toolbar;
    // When the event is prevented, the list and its filter stay as the application left them.
    if (graph.fireSearchSuggest({ term })) {
      if (this.#isOutdated) {
        // Before the graph is laid out, the list is empty and stays outdated, so the next typed
        // character tries again.
        this.#show(graph._isLayedOut() ? this.#suggestAll() : []);
        this.#isOutdated = !graph._isLayedOut();
      }
      // With an empty term, the filter is taken away and everything is proposed.
      this.#filter(term ? [filterFor(term)] : []);
      // Has to come after the filter, which decides what item is the last one left of its kind.
      markLastOfKind(searchField.getSuggestionItems());
    }
    // Also runs when the event was prevented, so that the items of the application are shown.
    searchField.suggest();
  }

  /** A key, as a suggestion has it, goes before the typed term. Nodes and groups may have the same keys. */
  search(term: string, key?: string | null, kind?: Kind | null): void {
    const graph = this.#graph;
    if (!graph.fireSearch({ term, key })) {
      return;
    }
    // Submitting an empty field clears both the selection and the focus.
    if (!term) {
      graph.deselect();
      graph.setFocus(null);
      return;
    }
    // With a key, the text doesn't count: key '7' with kind 'group' passes over a node '7' and
    // finds the group. Without a key, the term must equal the whole text, including upper and
    // lower case, while suggestions need only contain it.
    const matches = (ownKind: Kind, ownKey: string | undefined, text: string | undefined) =>
      key ? ownKey === key && (!kind || kind === ownKind) : text === term;
    // Selecting otherwise toggles, so searching twice for the same element would deselect it.
    const settings = { scroll: true, alwaysSelect: true };

    const node = graph.getNodes().find((each) => matches('node', each.getKey(), each.getTitle()));
    // Lines are looked at only when no node matches. Loops are left out here as they are in the
    // suggestions.
    const line =
      !node &&
      graph
        .getLines()
        .find(
          (each) =>
            !each._isLoop() && matches('line', each._getLineId(), each._createSuggestionHelpText()),
        );
    if (node) {
      graph._selectNode({ element: node, ...settings });
    } else if (line) {
      graph._selectLine({ element: line, ...settings });
    } else {
      const group = graph
        .getGroups()
        .find((each) => !each._isEmpty() && matches('group', each.getKey(), each.getTitle()));
      // a group can't be selected, so it is only shown
      if (group) {
        graph._scrollToElement(group);
        graph.setFocus({ item: group });
      }
    }
  }

  #filter(filters: Filter[]): void {
    // The binding exists only once `#show` has run; before that there is nothing to filter.
    const binding = this.#graph._toolbar.searchField.getBinding('suggestionItems');
    (binding as ListBinding | undefined)?.filter(filters);
  }

  #show(items: Suggestion[]): void {
    const { searchField } = this.#graph._toolbar;
    if (!this.#model) {
      this.#model = new JSONModel();
      this.#model.setSizeLimit(SIZE_LIMIT);
      searchField.setModel(this.#model);
      searchField.bindAggregation('suggestionItems', {
        path: '/items',
        template: new SuggestionItem({
          text: '{text}',
          icon: '{icon}',
          key: '{key}',
          description: '{description}',
          customData: new CustomData({ key: 'type', value: '{type}' }),
        }),
      });
    }
    this.#model.setData({ items });
  }
}
export default Search;

function describe(kind: 'node' | 'group', element: Node | Group): Suggestion {
  const key = element.getKey() ?? '';
  return {
    text: Utils.trimText(element.getTitle() ?? '', LONGEST_TITLE) || key,
    key,
    type: kind,
    description: `(${getText(`NETWORK_GRAPH_${kind.toUpperCase()}`)})`,
  };
}

/**
 * A line can be found when it or one of its two ends has a title, but never when it is a loop.
 */
function isFindable(line: Line): boolean {
  const ends = [line.getFromNode(), line.getToNode()];
  return !line._isLoop() && [line, ...ends].some((each) => !!each?.getTitle());
}

function compare(a: string | undefined, b: string | undefined): number {
  return (a ?? '').localeCompare(b ?? '');
}

/**
 * Lines with equal titles, such as those without any, are ordered by the title of the node they
 * start from.
 */
function compareLines(a: Line, b: Line): number {
  return (
    compare(a.getTitle(), b.getTitle()) ||
    compare(a.getFromNode()?.getTitle(), b.getFromNode()?.getTitle())
  );
}

function filterFor(term: string): Filter {
  // A missing description counts as empty text.
  const test = (value: unknown) => ignoringCase.includes(String(value ?? ''), term);
  return new Filter({
    filters: [new Filter({ path: 'text', test }), new Filter({ path: 'description', test })],
    and: false,
  });
}

function markLastOfKind(items: SuggestionItem[]): void {
  for (const [index, item] of items.entries()) {
    const next = items[index + 1]?.data('type');
    // For the types node, node, line, the second item is marked. The very last item has no next
    // one and gets no mark, nor do items without a type.
    const isLast = !!next && !!item.data('type') && next !== item.data('type');
    // The others are set to null because a mark from an earlier term may no longer hold.
    item.data(LAST_OF_KIND, isLast ? 'true' : null, true);
  }
}
