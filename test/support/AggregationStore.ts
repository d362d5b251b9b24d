/** A service in memory whose lists answer `$apply`: sales to be summed up, and nodes that form a tree. */
import type { AnswerRecord } from '../../platform/Network.ts';
import { apply } from './applyTransformations.ts';
import type { ServiceRequest } from './ODataService.ts';
import { inOrder, matches, type Row } from './odataExpressions.ts';

/** What the service computes for a request, and sends only to those who select it. */
const COMPUTED = ['DistanceFromRoot', 'DrillState', 'LimitedDescendantCount', 'LimitedRank'];

/**
 * The names in `COMPUTED` are mapped to properties of the same name, so a name added there needs a
 * `Property` in the entity type as well.
 */
export const METADATA = `<edmx:Edmx Version="4.0" xmlns:edmx="http://docs.oasis-open.org/odata/ns/edmx">
  <edmx:DataServices>
    <Schema Namespace="example" xmlns="http://docs.oasis-open.org/odata/ns/edm">
      <EntityType Name="Sale">
        <Key><PropertyRef Name="ID"/></Key>
        <Property Name="ID" Type="Edm.String" Nullable="false"/>
        <Property Name="Country" Type="Edm.String"/>
        <Property Name="CountryText" Type="Edm.String"/>
        <Property Name="Region" Type="Edm.String"/>
        <Property Name="Product" Type="Edm.String"/>
        <Property Name="Year" Type="Edm.Int32"/>
        <Property Name="Amount" Type="Edm.Int32"/>
        <Property Name="Count" Type="Edm.Int32"/>
        <Property Name="Currency" Type="Edm.String"/>
      </EntityType>
      <EntityType Name="Node">
        <Key><PropertyRef Name="ID"/></Key>
        <Property Name="ID" Type="Edm.String" Nullable="false"/>
        <Property Name="Name" Type="Edm.String"/>
        <Property Name="DistanceFromRoot" Type="Edm.Int64"/>
        <Property Name="DrillState" Type="Edm.String"/>
        <Property Name="LimitedDescendantCount" Type="Edm.Int64"/>
        <Property Name="LimitedRank" Type="Edm.Int64"/>
        <NavigationProperty Name="Parent" Type="example.Node"/>
      </EntityType>
      <Action Name="ChangeNextSibling" IsBound="true">
        <Parameter Name="_it" Type="example.Node"/>
        <Parameter Name="NextSibling" Type="example.NodeKey"/>
      </Action>
      <ComplexType Name="NodeKey"><Property Name="ID" Type="Edm.String"/></ComplexType>
      <EntityContainer Name="Container">
        <EntitySet Name="Sales" EntityType="example.Sale"/>
        <EntitySet Name="Nodes" EntityType="example.Node">
          <NavigationPropertyBinding Path="Parent" Target="Nodes"/>
        </EntitySet>
      </EntityContainer>
      <Annotations Target="example.Node">
        <Annotation Term="Org.OData.Aggregation.V1.RecursiveHierarchy" Qualifier="Tree">
          <Record>
            <PropertyValue Property="NodeProperty" PropertyPath="ID"/>
            <PropertyValue Property="ParentNavigationProperty" NavigationPropertyPath="Parent"/>
          </Record>
        </Annotation>
        <Annotation Term="com.kaw.vocabularies.Hierarchy.v1.RecursiveHierarchy" Qualifier="Tree">
          <Record>
            ${COMPUTED.map((name) => `<PropertyValue Property="${name}" Path="${name}"/>`).join('')}
          </Record>
        </Annotation>
        <Annotation Term="com.kaw.vocabularies.Hierarchy.v1.RecursiveHierarchyActions" Qualifier="Tree">
          <Record>
            <PropertyValue Property="ChangeNextSiblingAction" String="example.ChangeNextSibling"/>
          </Record>
        </Annotation>
      </Annotations>
    </Schema>
  </edmx:DataServices>
</edmx:Edmx>`;

export interface Node extends Row {
  ID: string;
  Name: string;
  /** The ID of the node above. */
  parent?: string;
}

export class AggregationStore {
  sales: Row[] = [];
  /** Siblings are in this order. */
  nodes: Node[] = [];
  /** Pages that the server ends itself. */
  maxPageSize = Number.POSITIVE_INFINITY;
  /**
   * Numbers the IDs of new nodes, and counts on even if the request brings its own ID.
   */
  private created = 0;
  /**
   * Shared by all rows, so that no ETag comes twice in a store.
   */
  private version = 0;

  /**
   * Tells `apply` how to read the tree: `ID` identifies a node and `parentOf` gives the ID of the
   * one above.
   */
  private readonly service = {
    hierarchies: { '$root/Nodes,Tree,ID': { node: 'ID', parentOf: (row: Row) => row.parent } },
  };

  /**
   * The checks build on each other: counts, new nodes and lists need no row, all that follows
   * works on the one with the key, and everything after GET has passed the ETag check. As an arrow
   * function it can be handed on without losing `this`.
   */
  readonly respond = ({ method, url, headers, body }: ServiceRequest): AnswerRecord => {
    const [path = '', query = ''] = url.split('?');
    const options: Row = Object.fromEntries(new URLSearchParams(query));
    // `Nodes('a')/example.ChangeNextSibling` gives the set `Nodes`, the key `a` and the action in
    // `below`; `Nodes/$count` has no key.
    const [, set, key, below] = /^(\w+)(?:\('(.*?)'\))?(?:\/([$.\w]+))?$/.exec(path) ?? [];
    const rows: Row[] = set === 'Sales' ? this.sales : this.nodes;
    // Nodes can be put into the list without an ETag, so they get one before the first request
    // looks at them. Those that have one keep it.
    for (const node of this.nodes.filter((each) => !each['@odata.etag'])) {
      this.touch(node);
    }

    if (below === '$count') {
      return { json: this.find(rows, options).length };
    }
    if (method === 'POST' && !key) {
      this.created += 1;
      // The body comes last, so an ID in it replaces the generated one.
      const node = { ID: `new${this.created}`, ...(body as object) } as Node;
      this.touch(node);
      this.nodes.push(node);
      // Has to be read before `follow`, which deletes the binding.
      const isBelowOther = !!node['Parent@odata.bind'];
      this.follow(node);
      if (isBelowOther && !node.parent) {
        // that has just been deleted, and the new one with it
        this.nodes.pop();
      }
      return { status: 201, json: shape(node, {}) };
    }
    if (key === undefined) {
      return { json: this.page(rows, options) };
    }

    const row = rows.find(({ ID }) => ID === decodeURIComponent(key));
    if (!row) {
      return { status: 404, json: { error: { message: `No ${path}` } } };
    }
    if (method === 'GET') {
      return { json: shape(row, options) };
    }
    // Every node has an ETag by now, so a request to change one without `if-match` is refused as
    // well.
    if (!['*', row['@odata.etag']].includes(headers['if-match'])) {
      return { status: 412, json: { error: { message: 'Changed by somebody else' } } };
    }
    if (method === 'DELETE') {
      this.remove(key);
      return { status: 204 };
    }
    if (below) {
      this.placeBefore(row as Node, body.NextSibling?.ID);
      this.touch(row);
      return { status: 204 };
    }
    // The change is made first and checked afterwards, so the old values are kept for taking it
    // back.
    const former = { ...row };
    Object.assign(row, body);
    this.follow(row as Node);
    if (this.isBelow(row.parent, row)) {
      // A former root may have no `parent` property at all, in which case the copy alone would
      // leave the new parent in place.
      Object.assign(row, former, { parent: former.parent });
      return { status: 400, json: { error: { message: 'Below itself' } } };
    }
    // Comes before `shape`, so that the row and the header carry the new ETag.
    this.touch(row);
    return { json: shape(row, options), headers: { etag: row['@odata.etag'] } };
  };

  /** Whoever knows the row as it was before can't change it any more. */
  touch(row: Row): void {
    this.version += 1;
    row['@odata.etag'] = `W/"${this.version}"`;
  }

  /**
   * Climbs from the given ID towards the root and is true once it meets the node, also if it
   * starts there. Moving `a` below its child `b` finds `b`, then `a`. It ends only if the tree had
   * no cycle before the change.
   */
  private isBelow(id: string | undefined, node: Row): boolean {
    const above = this.nodes.find(({ ID }) => ID === id);
    return !!above && (above === node || this.isBelow(above.parent, node));
  }

  /** The node goes with all below it. */
  private remove(id: string): void {
    this.nodes = this.nodes.filter(({ ID }) => ID !== id);
    // `filter` makes a list of its own, so the loop isn't disturbed when the recursion replaces
    // `nodes`.
    for (const { ID } of this.nodes.filter(({ parent }) => parent === id)) {
      this.remove(ID);
    }
  }

  /**
   * The node is taken out first, so the index counts without it: `c` before `a` turns a, b, c into
   * c, a, b. Without a known sibling it goes to the end.
   */
  private placeBefore(node: Node, siblingId: string | undefined): void {
    const others = this.nodes.filter((each) => each !== node);
    const index = others.findIndex(({ ID }) => ID === siblingId);
    others.splice(index < 0 ? others.length : index, 0, node);
    this.nodes = others;
  }

  /** A request names the parent by its URL. */
  private follow(node: Node): void {
    const url: string | null | undefined = node['Parent@odata.bind'];
    delete node['Parent@odata.bind'];
    // Without a binding the parent stays; null, or a URL whose node doesn't exist, makes the node
    // a root.
    if (url !== undefined) {
      const id = /\('(.*)'\)/.exec(url ?? '')?.[1];
      node.parent = this.nodes.find(({ ID }) => ID === id)?.ID;
    }
  }

  private find(rows: Row[], { $apply, $filter, $search }: Row): Row[] {
    // Filter and search see the rows that `$apply` has produced, and the search heeds upper and
    // lower case.
    const found = $apply ? apply(rows, $apply, this.service) : rows;
    return found.filter(
      (row) => matches(row, $filter) && (!$search || String(row.Name).includes($search)),
    );
  }

  /**
   * With five rows found, `$skip=1`, `$top=3` and a page size of 2, it counts 5, sends the second
   * and third row and adds a link, as the fourth is still due.
   */
  private page(rows: Row[], options: Row): Row {
    const found = inOrder(this.find(rows, options), options.$orderby);
    const skip = Number(options.$skip ?? 0);
    const top = Number(options.$top ?? Number.POSITIVE_INFINITY);
    const page = found.slice(skip, skip + top);
    return {
      ...(options.$count === 'true' && { '@odata.count': String(found.length) }),
      ...(page.length > this.maxPageSize && { '@odata.nextLink': 'Nodes?next' }),
      value: page.slice(0, this.maxPageSize).map((row) => shape(row, options)),
    };
  }
}

/**
 * With `$select`, annotations still come along, since names that begin with `@` are judged by the
 * second rule. Computed properties are sent only if selected by name.
 */
function shape(row: Row, { $select }: Row): Row {
  const selected: string[] | undefined = $select?.split(',');
  return Object.fromEntries(
    Object.entries(row).filter(([name]) =>
      selected && !name.startsWith('@')
        ? selected.includes(name)
        : name !== 'parent' && !COMPUTED.includes(name),
    ),
  );
}
