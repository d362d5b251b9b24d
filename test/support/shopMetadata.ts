/** The metadata of a shop, with types and sets in two schemas, a base type, a complex type and functions. */
export const shopMetadata = `<?xml version="1.0" encoding="utf-8"?>
<edmx:Edmx Version="1.0" xmlns:edmx="http://schemas.microsoft.com/ado/2007/06/edmx"
  xmlns:m="http://schemas.microsoft.com/ado/2007/08/dataservices/metadata" xmlns:kaw="urn:own">
  <edmx:Reference Uri="common"><edmx:Include Namespace="com.kaw.vocabularies.Common.v1" Alias="Common"/></edmx:Reference>
  <edmx:Reference Uri="codes"><edmx:Include Namespace="com.kaw.vocabularies.CodeList.v1" Alias="CodeList"/></edmx:Reference>
  <edmx:DataServices m:DataServiceVersion="2.0">
    <Schema Namespace="shop.types" Alias="T" xmlns="http://schemas.microsoft.com/ado/2008/09/edm">
      <EntityType Name="Thing">
        <Key><PropertyRef Name="ID"/></Key>
        <Property Name="ID" Type="Edm.Int32" Nullable="false"/>
        <Property Name="Name" Type="Edm.String" MaxLength="40" kaw:label="Name of the thing"/>
      </EntityType>
      <EntityType Name="Product" BaseType="T.Thing">
        <Property Name="Price" Type="Edm.Decimal"/>
        <Property Name="Since" Type="Edm.DateTime"/>
        <Property Name="Opens" Type="Edm.Time"/>
        <Property Name="Size" Type="T.Size"/>
        <Property Name="CategoryID" Type="Edm.Int32" kaw:value-list="standard"/>
        <NavigationProperty Name="Category" Relationship="T.CategoryProducts" FromRole="Product" ToRole="Category"/>
        <NavigationProperty Name="Parts" Relationship="T.ProductParts" FromRole="Whole" ToRole="Part"/>
      </EntityType>
      <EntityType Name="Category" BaseType="T.Thing">
        <NavigationProperty Name="Products" Relationship="T.CategoryProducts" FromRole="Category" ToRole="Product"/>
      </EntityType>
      <EntityType Name="Part">
        <Key><PropertyRef Name="Product"/><PropertyRef Name="No"/></Key>
        <Property Name="Product" Type="Edm.Int32" Nullable="false"/>
        <Property Name="No" Type="Edm.String" Nullable="false"/>
        <Property Name="Text" Type="Edm.String"/>
        <NavigationProperty Name="Whole" Relationship="T.ProductParts" FromRole="Part" ToRole="Whole"/>
      </EntityType>
      <ComplexType Name="Size">
        <Property Name="Width" Type="Edm.Int32"/>
        <Property Name="Height" Type="Edm.Int32"/>
        <Property Name="Measured" Type="Edm.DateTimeOffset"/>
      </ComplexType>
      <Association Name="CategoryProducts">
        <End Type="T.Category" Multiplicity="0..1" Role="Category"/>
        <End Type="T.Product" Multiplicity="*" Role="Product"/>
        <ReferentialConstraint>
          <Principal Role="Category"><PropertyRef Name="ID"/></Principal>
          <Dependent Role="Product"><PropertyRef Name="CategoryID"/></Dependent>
        </ReferentialConstraint>
      </Association>
      <Association Name="ProductParts">
        <End Type="T.Product" Multiplicity="1" Role="Whole"/>
        <End Type="T.Part" Multiplicity="*" Role="Part"/>
      </Association>
    </Schema>
    <Schema Namespace="shop.service" xmlns="http://schemas.microsoft.com/ado/2008/09/edm">
      <EntityType Name="Thing">
        <Key><PropertyRef Name="Code"/></Key>
        <Property Name="Code" Type="Edm.String" Nullable="false"/>
      </EntityType>
      <EntityType Name="Currency">
        <Key><PropertyRef Name="Code"/></Key>
        <Property Name="Code" Type="Edm.String" Nullable="false"/>
        <Property Name="Text" Type="Edm.String"/>
        <Property Name="Decimals" Type="Edm.Int32"/>
        <Property Name="ISO" Type="Edm.String"/>
      </EntityType>
      <EntityContainer Name="Shop" m:IsDefaultEntityContainer="true" kaw:use-batch="True">
        <EntitySet Name="Products" EntityType="shop.types.Product"/>
        <EntitySet Name="Categories" EntityType="shop.types.Category"/>
        <EntitySet Name="Parts" EntityType="shop.types.Part" kaw:addressable="false"/>
        <EntitySet Name="Currencies" EntityType="shop.service.Currency"/>
        <EntitySet Name="Codes" EntityType="shop.service.Thing"/>
        <FunctionImport Name="Discount" ReturnType="shop.types.Product" EntitySet="Products" m:HttpMethod="POST">
          <Parameter Name="ID" Type="Edm.Int32"/>
          <Parameter Name="Percent" Type="Edm.Decimal"/>
        </FunctionImport>
        <FunctionImport Name="Best" ReturnType="Collection(shop.types.Product)" EntitySet="Products" m:HttpMethod="GET">
          <Parameter Name="Text" Type="Edm.String"/>
        </FunctionImport>
        <FunctionImport Name="Restock" m:HttpMethod="POST"/>
        <FunctionImport Name="Today" ReturnType="Edm.DateTime" m:HttpMethod="GET"/>
      </EntityContainer>
      <Annotations Target="shop.service.Shop" xmlns="http://docs.oasis-open.org/odata/ns/edm">
        <Annotation Term="CodeList.CurrencyCodes">
          <Record>
            <PropertyValue Property="Url" String="./$metadata"/>
            <PropertyValue Property="CollectionPath" String="Currencies"/>
          </Record>
        </Annotation>
        <Annotation Term="CodeList.UnitsOfMeasure">
          <Record><PropertyValue Property="Url" String="../other"/></Record>
        </Annotation>
      </Annotations>
      <Annotations Target="shop.service.Currency/Code" xmlns="http://docs.oasis-open.org/odata/ns/edm">
        <Annotation Term="Common.Text" Path="Text"/>
        <Annotation Term="Common.UnitSpecificScale" Path="Decimals"/>
        <Annotation Term="CodeList.StandardCode" Path="ISO"/>
      </Annotations>
      <Annotations Target="shop.types.Product/Name" xmlns="http://docs.oasis-open.org/odata/ns/edm">
        <Annotation Term="Common.Label" String="Product name"/>
        <Annotation Term="Common.ValueList">
          <Record>
            <PropertyValue Property="CollectionPath" String="Codes"/>
            <PropertyValue Property="SearchSupported" Bool="true"/>
            <PropertyValue Property="Parameters">
              <Collection>
                <Record Type="Common.ValueListParameterInOut">
                  <PropertyValue Property="LocalDataProperty" PropertyPath="Name"/>
                  <PropertyValue Property="ValueListProperty" String="Code"/>
                </Record>
              </Collection>
            </PropertyValue>
          </Record>
        </Annotation>
      </Annotations>
    </Schema>
  </edmx:DataServices>
</edmx:Edmx>`;
