/** An OData V2 service that sums: it answers one row for each combination of the columns that are asked for. */
import { ScriptedService, type ServiceRequest } from './ScriptedService.ts';

export interface Sale {
  Country: string;
  Product: string;
  Year: number;
}

/**
 * Count is an Edm.Int64, which V2 sends as text in JSON. That is why the rows are answered with a
 * String of the number.
 */
const metadata = `<edmx:Edmx Version="1.0" xmlns:edmx="http://schemas.microsoft.com/ado/2007/06/edmx">
<edmx:DataServices xmlns:m="http://schemas.microsoft.com/ado/2007/08/dataservices/metadata" m:DataServiceVersion="2.0">
<Schema Namespace="sales" xmlns="http://schemas.microsoft.com/ado/2008/09/edm">
<EntityType Name="Sale"><Key><PropertyRef Name="ID"/></Key>
<Property Name="ID" Type="Edm.String" Nullable="false"/>
<Property Name="Country" Type="Edm.String"/><Property Name="Product" Type="Edm.String"/>
<Property Name="Year" Type="Edm.Int32"/><Property Name="Count" Type="Edm.Int64"/></EntityType>
<EntityContainer Name="Container" m:IsDefaultEntityContainer="true">
<EntitySet Name="Sales" EntityType="sales.Sale"/></EntityContainer>
</Schema></edmx:DataServices></edmx:Edmx>`;

export function startSales(sales: Sale[]): ScriptedService {
  const service = new ScriptedService(metadata);
  // Sales are filtered and grouped anew for each request, so sales added to the array later are
  // counted too.
  service.respond = ({ path }: ServiceRequest) => {
    const { pathname, searchParams } = new URL(path, service.url);
    // Without $select there are no columns, and all sales that pass fall into one group.
    const columns = searchParams.get('$select')?.split(',') ?? [];
    const groups = new Map<string, any>();
    for (const sale of sales.filter((each) => passes(each, searchParams.get('$filter')))) {
      const values = columns
        .filter((column) => column !== 'Count')
        .map((column) => [column, (sale as any)[column]]);
      // The pairs of column and value serve as key of the group and as ID of the row. Sales from
      // DE, DE and FR, asked for by Country and Count, give two rows with the counts 2 and 1.
      const id = JSON.stringify(values);
      const group = groups.get(id) ?? { ID: id, ...Object.fromEntries(values), Count: 0 };
      groups.set(id, { ...group, Count: group.Count + 1 });
    }
    // Largest count first. Equal counts are ordered by ID, so that pages cut from the rows fit
    // together from one request to the next.
    const rows = [...groups.values()].sort((a, b) => b.Count - a.Count || (id(a) < id(b) ? -1 : 1));
    if (pathname.endsWith('$count')) {
      // Counts the groups that would be answered, not the sales, and ignores $skip and $top.
      return { body: String(rows.length) };
    }
    const skip = Number(searchParams.get('$skip') ?? 0);
    return {
      d: {
        results: rows.slice(skip, skip + Number(searchParams.get('$top') ?? 100)).map((row) =>
          service.entity(`Sales('${encodeURIComponent(row.ID)}')`, {
            ...row,
            Count: String(row.Count),
          }),
        ),
      },
    };
  };
  return service;
}

/**
 * For the sort above; within the loop over the sales a local text has the same name.
 */
const id = ({ ID }: { ID: string }) => ID;

/** Knows as much of the language of filters as "eq", "and", "or", brackets and "substringof". */
function passes(sale: any, filter: string | null): boolean {
  if (!filter) {
    return true;
  }
  // Each condition is replaced by its result for this sale. For a sale from DE in 2020, "Country
  // eq 'DE' and Year eq 2021" becomes "true && false". Values are compared as texts, so numbers
  // need no case of their own.
  const code = filter
    .replace(/substringof\('([^']*)',(\w+)\)/g, (_, part, name) =>
      String(sale[name].includes(part)),
    )
    .replace(/(\w+) eq ('(?:[^']|'')*'|\d+)/g, (_, name, value) =>
      String(String(sale[name]) === value.replace(/^'|'$/g, '').replaceAll("''", "'")),
    )
    .replaceAll(' and ', ' && ')
    .replaceAll(' or ', ' || ');
  return new Function(`return ${code}`)();
}
