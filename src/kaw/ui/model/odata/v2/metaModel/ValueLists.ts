/**
 * The value lists of properties and parameters. Services may leave them out of the metadata; they are
 * asked for then, all that are needed within one task together.
 */
import type { Context } from '../../../Context.ts';
import type { ODataMetaModel } from '../../ODataMetaModel.ts';
import type { SchemaElement } from '../metadata/types.ts';
import type { AddedAnnotations } from '../ServiceAnnotations.ts';
import metadataUtils, { type ValueList } from './metadataUtils.ts';

type Lists = Record<string, ValueList>;

export interface PendingRequest {
  resolve(response: AddedAnnotations): void;
  reject(reason: unknown): void;
}

/**
 * '/dataServices/schema/0/entityType/2/property/5' gives the type's path up to '/2' as the first
 * group and '/dataServices/schema/0' as the second. `PARAMETER` keeps this order and adds the
 * function import as a third.
 */
const PROPERTY =
  /^((\/dataServices\/schema\/\d+)\/(?:complexType|entityType)\/\d+)\/property\/\d+$/;
const PARAMETER =
  /^((\/dataServices\/schema\/\d+)\/entityContainer\/\d+)(\/functionImport\/\d+)\/parameter\/\d+$/;

export class ValueLists {
  private readonly metaModel: ODataMetaModel;

  constructor(metaModel: ODataMetaModel) {
    this.metaModel = metaModel;
  }

  /**
   * Throws at once, rather than rejecting, if the path fits neither pattern. Requests still
   * running are shared by path.
   */
  get(context: Context): Promise<Lists> {
    const { metaModel } = this;
    const path = context.getPath();
    const known = metaModel.mContext2Promise[path];
    if (known) {
      return known;
    }
    const match = PROPERTY.exec(path) ?? PARAMETER.exec(path);
    if (!match) {
      throw new Error(`"${path}" neither references a property nor a function import parameter`);
    }

    const element: SchemaElement = metaModel.getObject(path);
    const lists = metadataUtils.getValueLists(element);
    // Nothing is requested if the list without a qualifier points to an entity set of this
    // service, or if the element isn't marked as having a value list.
    const isComplete = metaModel.getODataEntitySet(lists['']?.CollectionPath.String ?? '');
    if (isComplete || !('kaw:value-list' in element)) {
      return Promise.resolve(lists);
    }

    const [, ownerPath, schemaPath, functionPath] = match;
    const owner = `${metaModel.getObject(schemaPath).namespace}.${metaModel.getObject(ownerPath).name}`;
    const member = functionPath
      ? `${metaModel.getObject(ownerPath + functionPath).name}/${element.name}`
      : element.name;
    // The queue's key is the owner and the member, such as 'N.Container/Func/Param'; `take` finds
    // the annotations in the response by the same two names.
    const requested = new Promise<Lists>((resolve, reject) => {
      const take = ({ annotations }: AddedAnnotations) => {
        const kind = functionPath ? 'EntityContainer' : 'propertyAnnotations';
        for (const [term, value] of Object.entries(annotations[kind]?.[owner]?.[member] ?? {})) {
          element[term] ??= value;
        }
        const found = metadataUtils.getValueLists(element);
        if (!Object.keys(found).length) {
          reject(new Error(`No value lists returned for ${path}`));
          return;
        }
        // After success the entry goes, and the next `get` starts from the element, which now has
        // the annotations. A rejected promise stays and is returned again.
        delete metaModel.mContext2Promise[path];
        resolve(found);
      };
      metaModel.mQName2PendingRequest[`${owner}/${member}`] = { resolve: take, reject };
    });
    metaModel.mContext2Promise[path] = requested;
    // Waits for the current task to end so that further calls can join. Each call sets a timer,
    // but `send` does nothing once the queue is empty.
    setTimeout(() => metaModel._sendBundledRequest());
    return requested;
  }

  send(): void {
    const { metaModel } = this;
    const pending = metaModel.mQName2PendingRequest;
    const names = Object.keys(pending).sort();
    if (!names.length || metaModel.bDestroyed) {
      return;
    }

    // Calls made while the response is awaited go into a new queue; `pending` still holds those
    // sent now.
    metaModel.mQName2PendingRequest = {};
    // Names are encoded one by one, so the commas between them stay separators: 'N.C/F/P' becomes
    // 'N.C%2FF%2FP'.
    const list = names.map(encodeURIComponent).join(',');
    metaModel.oDataModel.addAnnotationUrl(`$metadata?kaw-value-list=${list}`).then(
      (response) => {
        // The response is merged before the requests are resolved with it. An exception in one of
        // them rejects that one alone, and the others still get their lists.
        metaModel._mergeMetadata(response);
        for (const request of Object.values(pending)) {
          try {
            request.resolve(response);
          } catch (error) {
            request.reject(error);
          }
        }
        metaModel._applyAnnotationChanges();
      },
      (error) => {
        for (const request of Object.values(pending)) {
          request.reject(error);
        }
      },
    );
  }
}
export default ValueLists;
