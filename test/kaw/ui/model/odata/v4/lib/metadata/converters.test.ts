/*
 * Checks how OData XML metadata is turned into the JSON form used for version 4, both from version
 * 4 documents and from older ones with associations. Small helpers wrap a piece of schema content
 * in a full document, which is parsed and handed to a converter. Every test compares with
 * `toEqual`, mostly on the complete result, so a new or missing property in the output shows up at
 * once. Aliases appear throughout the input and must be replaced by the full namespace in names,
 * types and paths.
 */
import { expect, it } from 'vitest';
import { V2MetadataConverter } from '../../../../../../../../src/kaw/ui/model/odata/v4/lib/metadata/V2MetadataConverter.ts';
import { V4MetadataConverter } from '../../../../../../../../src/kaw/ui/model/odata/v4/lib/metadata/V4MetadataConverter.ts';

const parse = (text: string) => new DOMParser().parseFromString(text, 'application/xml');
/**
 * The last parameter is put before the data services, which is where references to other documents
 * belong.
 */
const edmx = (version: string, content: string, before = '') => `<edmx:Edmx Version="${version}"
  xmlns:edmx="http://docs.oasis-open.org/odata/ns/edmx">${before}<edmx:DataServices>
  ${content}</edmx:DataServices></edmx:Edmx>`;
/**
 * The alias can be changed because the content for older metadata refers to its types with `S`
 * instead of `Self`.
 */
const schema = (content: string, alias = 'Self') =>
  `<Schema Namespace="com.shop" Alias="${alias}" xmlns="http://docs.oasis-open.org/odata/ns/edm">
  ${content}</Schema>`;
/**
 * Each call gets a new converter, so a result cannot depend on what an earlier conversion
 * collected.
 */
const convert = (content: string, before = '') =>
  new V4MetadataConverter().convertXMLMetadata(parse(edmx('4.0', schema(content), before)), 'url');

it('reads types, operations and the container by their whole names', () => {
  // Two functions share the name `Find`, and one property is called `__proto__`, which a plain
  // assignment would treat as the prototype of the type instead of as a key.
  const scope = convert(
    `<EntityType Name="Order" BaseType="Self.Base" OpenType="true">
      <Key><PropertyRef Name="ID"/><PropertyRef Name="Info/Code" Alias="code"/></Key>
      <Property Name="ID" Type="Edm.Int64" Nullable="false"/>
      <Property Name="Tags" Type="Collection(Edm.String)" MaxLength="20"/>
      <Property Name="Price" Type="Edm.Decimal" Precision="9" Scale="variable"/>
      <Property Name="__proto__" Type="Edm.String"/>
      <NavigationProperty Name="Items" Type="Collection(Self.Item)" Partner="Order" ContainsTarget="true">
        <ReferentialConstraint Property="ID" ReferencedProperty="OrderID"/>
      </NavigationProperty>
    </EntityType>
    <EnumType Name="Color" IsFlags="true"><Member Name="Red" Value="2"/><Member Name="Blue"/></EnumType>
    <Function Name="Find" IsBound="true"><Parameter Name="it" Type="Collection(Self.Order)"/>
      <ReturnType Type="Self.Order" Nullable="false"/></Function>
    <Function Name="Find"><ReturnType Type="Edm.Int32"/></Function>
    <EntityContainer Name="Container">
      <EntitySet Name="Orders" EntityType="Self.Order">
        <NavigationPropertyBinding Path="Self.Special/Items" Target="Self.Container/Items"/></EntitySet>
      <Singleton Name="Me" Type="Self.Person"/>
      <FunctionImport Name="Find" Function="Self.Find" EntitySet="Orders"/>
    </EntityContainer>`,
    `<edmx:Reference Uri="../other/$metadata"><edmx:Include Namespace="com.other" Alias="O"/></edmx:Reference>`,
  );

  // `Collection(...)` is split into a flag and the type of the items, and numeric facets become
  // numbers, except for a scale of `variable`. `Blue` has no value of its own and follows `Red`,
  // so it gets 2 + 1 = 3. Both `Find` overloads go into one list in document order. The property
  // `__proto__` is left out, and facets absent from the XML are absent here too, with no default
  // filled in.
  expect(scope).toEqual({
    $Version: '4.0',
    $Reference: { '../other/$metadata': { $Include: ['com.other'] } },
    $EntityContainer: 'com.shop.Container',
    'com.shop': { $kind: 'Schema' },
    'com.shop.Order': {
      $kind: 'EntityType',
      $BaseType: 'com.shop.Base',
      $OpenType: true,
      $Key: ['ID', { code: 'Info/Code' }],
      ID: { $kind: 'Property', $Type: 'Edm.Int64', $Nullable: false },
      Tags: { $kind: 'Property', $isCollection: true, $Type: 'Edm.String', $MaxLength: 20 },
      Price: { $kind: 'Property', $Type: 'Edm.Decimal', $Precision: 9, $Scale: 'variable' },
      Items: {
        $kind: 'NavigationProperty',
        $isCollection: true,
        $Type: 'com.shop.Item',
        $Partner: 'Order',
        $ContainsTarget: true,
        $ReferentialConstraint: { ID: 'OrderID' },
      },
    },
    'com.shop.Color': { $kind: 'EnumType', $IsFlags: true, Red: 2, Blue: 3 },
    'com.shop.Find': [
      {
        $kind: 'Function',
        $IsBound: true,
        $Parameter: [{ $Name: 'it', $isCollection: true, $Type: 'com.shop.Order' }],
        $ReturnType: { $Type: 'com.shop.Order', $Nullable: false },
      },
      { $kind: 'Function', $ReturnType: { $Type: 'Edm.Int32' } },
    ],
    'com.shop.Container': {
      $kind: 'EntityContainer',
      Orders: {
        $kind: 'EntitySet',
        $Type: 'com.shop.Order',
        $NavigationPropertyBinding: { 'com.shop.Special/Items': 'com.shop.Container/Items' },
      },
      Me: { $kind: 'Singleton', $Type: 'com.shop.Person' },
      Find: { $kind: 'FunctionImport', $Function: 'com.shop.Find', $EntitySet: 'Orders' },
    },
  });
});

it('keeps annotations apart, by target and term', () => {
  // The outer qualifier `q` applies to annotations without one of their own, so `Hidden` keeps
  // `own`. The alias `V` is declared only by the reference to the vocabulary, so includes must be
  // known before terms can be resolved.
  const scope = convert(
    `<Annotations Target="Self.Order/Price" Qualifier="q">
      <Annotation Term="V.Label" String="Self.Price"><Annotation Term="V.Note"/></Annotation>
      <Annotation Term="V.Hidden" Qualifier="own" Bool="false"/>
    </Annotations>
    <Action Name="Act" IsBound="true"><Parameter Name="it" Type="Self.Order"/>
      <Parameter Name="Text" Type="Edm.String"><Annotation Term="V.Label" Path="Name"/></Parameter>
      <Annotation Term="V.Critical"/></Action>
    <Annotations Target="Self.Order">
      <Annotation Term="V.List"><Collection>
        <Record Type="V.Field"><PropertyValue Property="Value" Path="@Self.Term/Self.T/x"/>
          <PropertyValue Property="Hidden"><Not><Eq><Path>a</Path><Null/></Eq></Not></PropertyValue>
          <Annotation Term="V.Important" EnumMember="V.Level/High"/></Record>
        <If><Path>a</Path><Int>9007199254740993</Int><Float>INF</Float></If>
        <Apply Function="odata.concat"><String>a</String><Date>2024-01-01</Date></Apply>
        <PropertyPath>Price</PropertyPath>
      </Collection></Annotation>
    </Annotations>`,
    `<edmx:Reference Uri="v"><edmx:Include Namespace="com.vocabulary" Alias="V"/></edmx:Reference>`,
  );

  // An annotation of an annotation is stored beside it, with its term appended to the key, and one
  // without a value becomes true. Annotations written inside the action end up in the same record
  // as the external ones, under a target that names the overload by its binding parameter only;
  // `Text` is not part of that signature. Aliases are resolved in paths and enum members but not
  // in `String`, which is why `Self.Price` stays. The large `$Int` remains text because it exceeds
  // 2^53, and `INF` because JSON has no infinity.
  expect(scope['com.shop'].$Annotations).toEqual({
    'com.shop.Order/Price': {
      '@com.vocabulary.Label#q': 'Self.Price',
      '@com.vocabulary.Label#q@com.vocabulary.Note': true,
      '@com.vocabulary.Hidden#own': false,
    },
    'com.shop.Act(com.shop.Order)': { '@com.vocabulary.Critical': true },
    'com.shop.Act(com.shop.Order)/Text': { '@com.vocabulary.Label': { $Path: 'Name' } },
    'com.shop.Order': {
      '@com.vocabulary.List': [
        {
          $Type: 'com.vocabulary.Field',
          Value: { $Path: '@com.shop.Term/com.shop.T/x' },
          Hidden: { $Not: { $Eq: [{ $Path: 'a' }, null] } },
          '@com.vocabulary.Important': { $EnumMember: 'com.vocabulary.Level/High' },
        },
        { $If: [{ $Path: 'a' }, { $Int: '9007199254740993' }, { $Float: 'INF' }] },
        { $Apply: ['a', { $Date: '2024-01-01' }], $Function: 'odata.concat' },
        { $PropertyPath: 'Price' },
      ],
    },
  });
});

it('reads older metadata in the new form', () => {
  // A navigation property names only an association and two roles here; its type and multiplicity
  // are found at the `End` whose role equals `ToRole`. The prefix `m` has to be declared, or the
  // document would not be well-formed.
  const content = schema(
    `<EntityType Name="Order"><Key><PropertyRef Name="ID"/></Key>
      <Property Name="ID" Type="Edm.String" Nullable="false" MaxLength="10"/>
      <Property Name="At" Type="Edm.DateTime" Precision="7"/>
      <NavigationProperty Name="Items" Relationship="S.Order_Items" FromRole="o" ToRole="i"/></EntityType>
    <EntityType Name="Item"><Key><PropertyRef Name="No"/></Key>
      <NavigationProperty Name="Order" Relationship="S.Order_Items" FromRole="i" ToRole="o"/></EntityType>
    <Association Name="Order_Items"><End Type="S.Order" Multiplicity="1" Role="o"/>
      <End Type="S.Item" Multiplicity="*" Role="i"/>
      <ReferentialConstraint><Principal Role="o"><PropertyRef Name="ID"/></Principal>
        <Dependent Role="i"><PropertyRef Name="OrderID"/></Dependent></ReferentialConstraint></Association>
    <EntityContainer Name="C"><EntitySet Name="Orders" EntityType="S.Order"/>
      <EntitySet Name="Items" EntityType="S.Item"/>
      <AssociationSet Name="x" Association="S.Order_Items"><End EntitySet="Orders" Role="o"/>
        <End EntitySet="Items" Role="i"/></AssociationSet>
      <FunctionImport Name="Close" ReturnType="Collection(S.Order)" EntitySet="Orders" m:HttpMethod="POST"
        xmlns:m="m"><Parameter Name="ID" Type="Edm.String" Mode="In"/></FunctionImport></EntityContainer>`,
    'S',
  );
  // The wrapper uses the same namespaces as before, so only the version attribute and the content
  // differ from a newer document.
  const scope = new V2MetadataConverter().convertXMLMetadata(parse(edmx('1.0', content)), 'url');

  // `Items` leads to role `i` with multiplicity `*` and becomes a collection, while `Order` leads
  // to role `o` with multiplicity 1 and becomes not nullable. Each is the partner of the other, as
  // they use the same association in opposite directions. The constraint is kept on the dependent
  // side only, mapping `OrderID` to `ID`. The association set turns into one binding in each
  // entity set. `Close` is called by POST, so it yields an action as well as an action import.
  // `Edm.DateTime` becomes `Edm.DateTimeOffset` and keeps its precision.
  expect(scope).toEqual({
    $Version: '4.0',
    $EntityContainer: 'com.shop.C',
    'com.shop': { $kind: 'Schema' },
    'com.shop.Order': {
      $kind: 'EntityType',
      $Key: ['ID'],
      ID: { $kind: 'Property', $Type: 'Edm.String', $Nullable: false, $MaxLength: 10 },
      At: { $kind: 'Property', $Type: 'Edm.DateTimeOffset', $Precision: 7 },
      Items: {
        $kind: 'NavigationProperty',
        $Type: 'com.shop.Item',
        $isCollection: true,
        $Partner: 'Order',
      },
    },
    'com.shop.Item': {
      $kind: 'EntityType',
      $Key: ['No'],
      Order: {
        $kind: 'NavigationProperty',
        $Type: 'com.shop.Order',
        $Nullable: false,
        $Partner: 'Items',
        $ReferentialConstraint: { OrderID: 'ID' },
      },
    },
    'com.shop.C': {
      $kind: 'EntityContainer',
      Orders: {
        $kind: 'EntitySet',
        $Type: 'com.shop.Order',
        $NavigationPropertyBinding: { Items: 'Items' },
      },
      Items: {
        $kind: 'EntitySet',
        $Type: 'com.shop.Item',
        $NavigationPropertyBinding: { Order: 'Orders' },
      },
      Close: { $kind: 'ActionImport', $Action: 'com.shop.Close', $EntitySet: 'Orders' },
    },
    'com.shop.Close': [
      {
        $kind: 'Action',
        $Parameter: [{ $Name: 'ID', $Type: 'Edm.String' }],
        $ReturnType: { $isCollection: true, $Type: 'com.shop.Order' },
      },
    ],
  });
});
