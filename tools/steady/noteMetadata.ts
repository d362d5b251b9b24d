/** What the service of notes says of itself. Each document has more than the notes need, to be damaged. */

export type Version = 'v2' | 'v4';

/**
 * In OData 2.0 a relation stands apart from the types: both navigation properties name the
 * association Tasks and its roles, and the association set ties the same roles to People and
 * Notes. A role that is renamed must change in all these places. A note has at most one person,
 * found by PersonID, and a person has any number of notes. Finish belongs to the container and
 * takes the note's ID as a parameter. Both types inherit their key from Thing.
 */
const V2 = `<edmx:Edmx Version="1.0" xmlns:edmx="http://schemas.microsoft.com/ado/2007/06/edmx" xmlns:m="http://schemas.microsoft.com/ado/2007/08/dataservices/metadata" xmlns:kaw="urn:own">
<edmx:DataServices m:DataServiceVersion="2.0">
<Schema Namespace="notes" Alias="N" xmlns="http://schemas.microsoft.com/ado/2008/09/edm">
<EntityType Name="Thing"><Key><PropertyRef Name="ID"/></Key>
<Property Name="ID" Type="Edm.String" Nullable="false"/></EntityType>
<EntityType Name="Note" BaseType="N.Thing">
<Property Name="Text" Type="Edm.String" MaxLength="40" kaw:label="What to do"/>
<Property Name="Place" Type="N.Place"/>
<Property Name="PersonID" Type="Edm.String" kaw:text="Text" kaw:value-list="standard"/>
<NavigationProperty Name="Person" Relationship="N.Tasks" FromRole="Note" ToRole="Person"/></EntityType>
<EntityType Name="Person" BaseType="N.Thing">
<NavigationProperty Name="Notes" Relationship="N.Tasks" FromRole="Person" ToRole="Note"/></EntityType>
<ComplexType Name="Place"><Property Name="City" Type="Edm.String"/></ComplexType>
<Association Name="Tasks"><End Type="N.Person" Multiplicity="0..1" Role="Person"/>
<End Type="N.Note" Multiplicity="*" Role="Note"/>
<ReferentialConstraint><Principal Role="Person"><PropertyRef Name="ID"/></Principal>
<Dependent Role="Note"><PropertyRef Name="PersonID"/></Dependent></ReferentialConstraint></Association>
<EntityContainer Name="Container" m:IsDefaultEntityContainer="true">
<EntitySet Name="Notes" EntityType="N.Note"/><EntitySet Name="People" EntityType="N.Person"/>
<AssociationSet Name="Tasks" Association="N.Tasks"><End EntitySet="People" Role="Person"/>
<End EntitySet="Notes" Role="Note"/></AssociationSet>
<FunctionImport Name="Finish" ReturnType="N.Note" EntitySet="Notes" m:HttpMethod="POST">
<Parameter Name="ID" Type="Edm.String"/></FunctionImport></EntityContainer>
<Annotations Target="N.Note/Text" xmlns="http://docs.oasis-open.org/odata/ns/edm">
<Annotation Term="com.kaw.vocabularies.Common.v1.Label" String="What to do"/></Annotations>
</Schema></edmx:DataServices></edmx:Edmx>`;

/**
 * Set Notes and property Text are named as in the other document, so one component can bind to
 * either. Here the relation lies in the navigation properties themselves: each names the other as
 * its partner, the constraint sits inside Person, and the binding in the set Notes says that
 * people are found in People. Finish is bound, so it is called on a note and needs no ID.
 */
const V4 = `<edmx:Edmx Version="4.0" xmlns:edmx="http://docs.oasis-open.org/odata/ns/edmx">
<edmx:DataServices><Schema Namespace="notes" Alias="N" xmlns="http://docs.oasis-open.org/odata/ns/edm">
<EntityType Name="Thing" Abstract="true"><Key><PropertyRef Name="ID"/></Key>
<Property Name="ID" Type="Edm.String" Nullable="false"/></EntityType>
<EntityType Name="Note" BaseType="N.Thing">
<Property Name="Text" Type="Edm.String" MaxLength="40">
<Annotation Term="com.kaw.vocabularies.Common.v1.Label" String="What to do"/></Property>
<Property Name="Place" Type="N.Place"/><Property Name="Tags" Type="Collection(Edm.String)"/>
<Property Name="PersonID" Type="Edm.String"/>
<NavigationProperty Name="Person" Type="N.Person" Partner="Notes">
<ReferentialConstraint Property="PersonID" ReferencedProperty="ID"/></NavigationProperty></EntityType>
<EntityType Name="Person" BaseType="N.Thing">
<NavigationProperty Name="Notes" Type="Collection(N.Note)" Partner="Person"/></EntityType>
<ComplexType Name="Place"><Property Name="City" Type="Edm.String"/></ComplexType>
<EnumType Name="State"><Member Name="Open" Value="0"/><Member Name="Done" Value="1"/></EnumType>
<Action Name="Finish" IsBound="true" EntitySetPath="_it"><Parameter Name="_it" Type="N.Note"/>
<ReturnType Type="N.Note"/></Action>
<EntityContainer Name="Container">
<EntitySet Name="Notes" EntityType="N.Note">
<NavigationPropertyBinding Path="Person" Target="People"/></EntitySet>
<EntitySet Name="People" EntityType="N.Person"/></EntityContainer>
<Annotations Target="N.Note"><Annotation Term="com.kaw.vocabularies.UI.v1.HeaderInfo"><Record>
<PropertyValue Property="Title" Path="Text"/></Record></Annotation></Annotations>
</Schema></edmx:DataServices></edmx:Edmx>`;

/**
 * The type asks for a document for each version: one more name in Version does not compile until
 * its text stands here.
 */
const noteMetadata: Readonly<Record<Version, string>> = { v2: V2, v4: V4 };

export default noteMetadata;
