/** A V4 model over a small service of orders in memory, as applications use it. */
import type { AnswerRecord } from '../../platform/Network.ts';
import { ODataModel, type ODataModelSettings } from '../../src/kaw/ui/model/odata/v4/ODataModel.ts';
import { EntityStore, type Row, rememberRows } from './EntityStore.ts';
import { ODataService, type ServiceRequest } from './ODataService.ts';
import { platform } from './platform.ts';

/**
 * The service, the address of the metadata and the model's serviceUrl are all built from this, and
 * they have to agree.
 */
const ROOT = 'https://service.example/orders/';

/**
 * Holds one example of many things a model has to tell apart: an enumeration, type definitions,
 * nested complex types, a derived type, contained items, and a key of two properties. "Twice" has
 * two overloads for one order, which differ in the parameter Comment, while the overloads of "Pay"
 * differ in being bound to one order or to a collection. METADATA_WITH_ITEMS replaces the first
 * binding and the first entity set in this text, so the set Orders with its binding of Customer
 * has to stay ahead of the other sets.
 */
const METADATA = `<edmx:Edmx Version="4.0" xmlns:edmx="http://docs.oasis-open.org/odata/ns/edmx">
  <edmx:DataServices>
    <Schema Namespace="example" xmlns="http://docs.oasis-open.org/odata/ns/edm">
      <EnumType Name="State"><Member Name="New"/><Member Name="Sent"/></EnumType>
      <TypeDefinition Name="Code" UnderlyingType="Edm.String" MaxLength="4"/>
      <TypeDefinition Name="Weight" UnderlyingType="Edm.Int32"/>
      <EntityType Name="Order">
        <Key><PropertyRef Name="ID"/></Key>
        <Property Name="ID" Type="Edm.String" Nullable="false"/>
        <Property Name="Note" Type="Edm.String" MaxLength="20"/>
        <Property Name="Amount" Type="Edm.Decimal" Precision="9" Scale="2">
          <Annotation Term="Org.OData.Measures.V1.ISOCurrency" Path="Currency"/>
        </Property>
        <Property Name="Currency" Type="Edm.String"/>
        <Property Name="Created" Type="Edm.Date"/>
        <Property Name="Sent" Type="Edm.DateTimeOffset"/>
        <Property Name="Zone" Type="Edm.String"/>
        <Property Name="IsUrgent" Type="Edm.Boolean"/>
        <Property Name="State" Type="example.State"/>
        <Property Name="Code" Type="example.Code"/>
        <Property Name="Weight" Type="example.Weight"/>
        <Property Name="Wait" Type="Edm.Duration"/>
        <Property Name="Tags" Type="Collection(Edm.String)"/>
        <Property Name="Address" Type="example.Address"/>
        <Property Name="Messages" Type="Collection(example.Message)"/>
        <NavigationProperty Name="Items" Type="Collection(example.Item)" Partner="Order" ContainsTarget="true"/>
        <NavigationProperty Name="Customer" Type="example.Customer"/>
      </EntityType>
      <EntityType Name="RushOrder" BaseType="example.Order">
        <Property Name="Fee" Type="Edm.Int32"/>
        <Property Name="Route" Type="example.Address"/>
      </EntityType>
      <EntityType Name="Item">
        <Key><PropertyRef Name="ID"/></Key>
        <Property Name="ID" Type="Edm.String" Nullable="false"/>
        <Property Name="Text" Type="Edm.String"/>
        <Property Name="Place" Type="Edm.String"/>
        <NavigationProperty Name="Order" Type="example.Order" Partner="Items"/>
      </EntityType>
      <EntityType Name="StateText">
        <Key><PropertyRef Name="State"/><PropertyRef Name="Code"/></Key>
        <Property Name="State" Type="example.State" Nullable="false"/>
        <Property Name="Code" Type="example.Code" Nullable="false"/>
        <Property Name="Text" Type="Edm.String"/>
      </EntityType>
      <EntityType Name="Customer">
        <Key><PropertyRef Name="ID"/></Key>
        <Property Name="ID" Type="Edm.String" Nullable="false"/>
        <Property Name="City" Type="Edm.String"/>
      </EntityType>
      <Action Name="Approve" IsBound="true" EntitySetPath="_it">
        <Parameter Name="_it" Type="example.Order"/>
        <Parameter Name="Comment" Type="Edm.String"/>
        <ReturnType Type="example.Order"/>
      </Action>
      <Action Name="Twice" IsBound="true"><Parameter Name="_it" Type="example.Order"/></Action>
      <Action Name="Twice" IsBound="true">
        <Parameter Name="_it" Type="example.Order"/>
        <Parameter Name="Comment" Type="Edm.String"/>
      </Action>
      <Action Name="Pay" IsBound="true">
        <Parameter Name="_it" Type="example.Order"/>
        <Parameter Name="Amount" Type="Edm.Decimal"/>
        <ReturnType Type="Edm.Decimal"/>
      </Action>
      <Action Name="Pay" IsBound="true" EntitySetPath="_it">
        <Parameter Name="_it" Type="Collection(example.Order)"/>
        <Parameter Name="Day" Type="Edm.Date"/>
        <ReturnType Type="example.Order"/>
      </Action>
      <Action Name="Clear"/>
      <Function Name="Convert">
        <Parameter Name="Amount" Type="Edm.Decimal"/>
        <Parameter Name="To" Type="Edm.String"/>
        <ReturnType Type="Edm.Decimal"/>
      </Function>
      <Function Name="NextState"><ReturnType Type="example.State"/></Function>
      <Function Name="Latest"><ReturnType Type="Collection(example.Order)"/></Function>
      <Function Name="TopTags"><ReturnType Type="Collection(Edm.String)"/></Function>
      <ComplexType Name="Address">
        <Property Name="City" Type="Edm.String"/>
        <Property Name="Place" Type="example.Place"/>
      </ComplexType>
      <ComplexType Name="Place"><Property Name="Floor" Type="Edm.Int32"/></ComplexType>
      <ComplexType Name="Message">
        <Property Name="code" Type="Edm.String"/>
        <Property Name="message" Type="Edm.String"/>
        <Property Name="numericSeverity" Type="Edm.Byte"/>
        <Property Name="target" Type="Edm.String"/>
      </ComplexType>
      <EntityContainer Name="Container">
        <EntitySet Name="Orders" EntityType="example.Order">
          <NavigationPropertyBinding Path="Customer" Target="Customers"/>
        </EntitySet>
        <EntitySet Name="Customers" EntityType="example.Customer"/>
        <EntitySet Name="StateTexts" EntityType="example.StateText"/>
        <Singleton Name="Me" Type="example.Customer"/>
        <ActionImport Name="Clear" Action="example.Clear"/>
        <FunctionImport Name="Convert" Function="example.Convert"/>
        <FunctionImport Name="NextState" Function="example.NextState"/>
        <FunctionImport Name="Latest" Function="example.Latest" EntitySet="Orders"/>
        <FunctionImport Name="TopTags" Function="example.TopTags"/>
      </EntityContainer>
      <Annotations Target="example.Order">
        <Annotation Term="com.kaw.vocabularies.Common.v1.Messages" Path="Messages"/>
      </Annotations>
    </Schema>
  </edmx:DataServices>
</edmx:Edmx>`;

/** So many orders, with notes of their own. */
export function createRows(count: number): Row[] {
  // The rows depend on the index alone, so tests can name their values: the first has ID "1",
  // Amount "1.50", the date 2024-01-01 and customer C0. Days start again after 28, so the 29th
  // order is of 2024-01-01 too. Customers alternate between C0 and C1, so many orders name the
  // same customer, though each row has an object of its own for it.
  return Array.from({ length: count }, (_row, index) => ({
    ID: String(index + 1),
    Note: `Note ${index + 1}`,
    Amount: `${index + 1}.50`,
    Currency: 'EUR',
    Created: `2024-01-${String((index % 28) + 1).padStart(2, '0')}`,
    Address: { City: `City ${index + 1}` },
    Items: [{ ID: `${index + 1}-1`, Text: `Item of ${index + 1}` }],
    Customer: { ID: `C${index % 2}`, City: `Town ${index % 2}` },
  }));
}

/** The same service with a set for all items. */
export const METADATA_WITH_ITEMS = METADATA.replace(
  '<NavigationPropertyBinding',
  '<NavigationPropertyBinding Path="Items" Target="Items"/>$&',
).replace('<EntitySet', '<EntitySet Name="Items" EntityType="example.Item"/>$&');

/**
 * Builds the store, puts respond in front of it for failures and operations, registers the
 * metadata and then creates the model. Each call has its own store, lists and model, but the
 * address is the same for all of them. A test passes a number for generated orders or its own
 * rows, and a different metadata text, such as the one with items, if it needs that.
 */
export function openOrders(
  rows: Row[] | number,
  settings: Partial<ODataModelSettings> = {},
  metadata = METADATA,
) {
  const store = new EntityStore(typeof rows === 'number' ? createRows(rows) : rows);
  // A queue: each request takes one entry from the front, whatever it asks for. With 0 and 500 in
  // it, the first request passes, the second is refused, and the third finds the queue empty and
  // passes.
  const failures: (number | AnswerRecord)[] = [];
  // Filled by the test after the call. It is looked up anew for each request, so an operation can
  // be added or exchanged at any time.
  const operations: Record<
    string,
    (request: ServiceRequest) => AnswerRecord | Promise<AnswerRecord>
  > = {};
  const respond = (request: ServiceRequest) => {
    // Taken before the operation is looked up, so a failure also hits calls of operations, and
    // their function does not run then.
    const failure = failures.shift();
    // Finds the last name in the address, without the namespace, arguments and query:
    // "Orders('1')/example.Approve" gives "Approve", and "Convert(Amount=1,To='EUR')" gives
    // "Convert". "Orders?$top=5" gives "Orders", which goes to the store unless the test has set
    // an operation of that name. If nothing matches, the name is empty.
    const [, name = ''] = /(?:^|\/example\.)(\w+)(?:\([^/?]*\))?(?:\?.*)?$/.exec(request.url) ?? [];
    // Only the test's own entries count. A plain lookup would also find what each object inherits,
    // such as "constructor".
    const answer = Object.hasOwn(operations, name) ? operations[name]! : store.respond;
    // Whole answers have to be sorted out first, because an object is truthy and would end up as
    // the status below.
    if (typeof failure === 'object') {
      return failure;
    }
    // Both 0 and an empty queue, which gives undefined, are falsy and lead to the real answer. An
    // operation may answer with a promise, which is passed on as it is.
    return failure ? { status: failure, json: { error: { message: 'Refused' } } } : answer(request);
  };
  // The rows are handed over in a function, so store.orders is read when the function is called
  // and not while the service is being set up.
  const service = new ODataService(ROOT, respond, () => rememberRows(store.orders)).listen(
    'GET Orders',
  );
  // Registered before the model is created, so that the description is in place when the model
  // asks for it.
  platform.network.answer(`${ROOT}$metadata`, { body: metadata });

  // The settings come last for the model, so a test can replace the operation mode as well.
  // Reading urls empties service.requests: a second call lists only what came after the first, and
  // a test that looks into service.requests itself has to do so before.
  return {
    store,
    service,
    /** The next requests fail with these states or answers; 0 lets one pass. */
    failures,
    /** What the service does when they are called, by name. */
    operations,
    model: new ODataModel({ serviceUrl: ROOT, operationMode: 'Server', ...settings }),
    /** What was asked for since the last call. */
    urls: () =>
      service.requests.splice(0).map(({ method, url }) => `${method} ${decodeURIComponent(url)}`),
  };
}
