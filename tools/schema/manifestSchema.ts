/*
 * Opens the sources in the TypeScript API, turns the manifest's type into a JSON schema, and then
 * narrows the card definition so that content depends on type. One writer serves both the manifest
 * and the contents, so the definitions it gathers end up in the one object that is returned.
 */
import { join } from 'node:path';
import { API } from 'typescript/sync';
import { type Schema, SchemaWriter } from './SchemaWriter.ts';

export interface ManifestSchema extends Schema {
  $schema: string;
  definitions: Record<string, Schema>;
}

const root = join(import.meta.dirname, '../..');

/** The JSON schema of a card manifest, from the types in the sources. */
export function manifestSchema(): ManifestSchema {
  const api = new API({ cwd: root });

  try {
    const [contents, manifest] = [
      'tools/schema/contents.ts',
      'src/kaw/ui/integration/manifest.ts',
    ].map((path) => join(root, path));
    // Only the contents file is opened, yet the manifest is looked up with the same checker, so it
    // has to belong to this first project too.
    const projects = api.createSnapshot({ openFiles: [contents] }).getProjects();
    const { checker } = projects[0];
    const writer = new SchemaWriter(checker);
    const typeOf = (file: string, name: string) => {
      const module = checker.getSymbolOfSourceFile(file)!;
      return checker.getDeclaredTypeOfSymbol(checker.getMemberInModuleExports(module, name)!);
    };

    const schema = writer.write(typeOf(manifest, 'CardManifest'))!;
    const { properties } = writer.writeMembers(typeOf(contents, 'Contents'));
    // Changes the definition in place, so it has to follow the write that creates CardSection.
    distinguishContents(writer.definitions.CardSection, properties!);
    return {
      $schema: 'http://json-schema.org/draft-07/schema#',
      ...schema,
      definitions: writer.definitions,
    };
  } finally {
    api.close();
  }
}

/** The type of a card decides what its content can be. */
function distinguishContents(card: Schema, contents: Record<string, Schema>): void {
  const { type, content: anyContent } = card.properties!;

  // Content keeps just its description here; the conditions below constrain it.
  card.properties = {
    ...card.properties,
    type: { ...type, enum: Object.keys(contents) },
    content: { description: anyContent.description },
  };
  // For type "List" only the List branch applies. Without "required", a card lacking a type would
  // meet every condition, since "properties" ignores absent members.
  card.allOf = Object.entries(contents).map(([name, content]) => ({
    if: { properties: { type: { enum: [name] } }, required: ['type'] },
    // biome-ignore lint/suspicious/noThenProperty: the standard names it so
    then: { properties: { content } },
  }));
}
