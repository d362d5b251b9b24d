import type { NoteService } from './NoteService.ts';
import type { WatchedApp } from './WatchedApp.ts';

/** The login of the user, which is for the service alone. */
const LOGIN = { Authorization: 'Bearer secret' };

/** A list of notes in which the user writes, over the model for the service. */
export class NotePage {
  /** What the user or the application has been told of failures. */
  readonly failures: string[] = [];
  readonly #messaging;
  readonly #version;
  readonly #model;
  readonly #list;
  #open = 0;

  constructor(app: WatchedApp, { url, version }: NoteService) {
    const load = (name: string): any => app.platform.window.kaw.ui.requireSync(name);
    const Model = load(`kaw/ui/model/odata/${version}/ODataModel`);
    const [List, Item, Input] = ['List', 'CustomListItem', 'Input'].map((n) => load(`kaw/m/${n}`));
    this.#messaging = load('kaw/ui/core/Messaging');
    this.#version = version;
    this.#model =
      version === 'v2'
        ? new Model(url, { defaultBindingMode: 'TwoWay', headers: LOGIN })
        : new Model({
            serviceUrl: `${url}/`,
            updateGroupId: 'changes',
            autoExpandSelect: true,
            httpHeaders: LOGIN,
          });
    this.#model.attachMetadataFailed?.((event: any) => this.#note(event.getParameters()));
    this.#list = new List({
      models: this.#model,
      items: {
        path: '/Notes',
        templateShareable: false,
        template: new Item({ content: [new Input({ value: '{Text}' })] }),
        events: {
          dataRequested: () => this.#open++,
          dataReceived: (event: any) => {
            this.#open--;
            this.#note(event.getParameter('error'));
          },
        },
      },
    }).placeAt('content');
    this.#messaging.registerObject(this.#list, true);
  }

  get texts(): string[] {
    return this.#inputs.map((input: any) => input.getValue());
  }

  /** Whether the model waits for nothing. */
  get isAtRest(): boolean {
    return this.#open === 0;
  }

  get hasPendingChanges(): boolean {
    return this.#model.hasPendingChanges();
  }

  /** Answers whether there is such a row, and whether it takes the text. */
  write(row: number, text: string): boolean {
    const input = this.#inputs[row];
    return !!input && this.#attempt(() => input.setValue(text));
  }

  /** Answers whether there can be a new row. */
  add(text: string): boolean {
    return this.#attempt(() => {
      const context = this.#list.getBinding('items').create({ Text: text });
      context.created()?.catch(() => {});
    });
  }

  /** Looks at all that the service says of its notes: types that others describe, and lists of values. */
  async exploreMetadata(): Promise<void> {
    const metaModel = this.#model.getMetaModel();
    if (this.#version === 'v4') {
      await Promise.allSettled([
        metaModel.requestObject('/Notes/Place/'),
        metaModel.requestValueListInfo('/Notes/Text'),
      ]);
    }
  }

  refresh(): void {
    this.#list.getBinding('items').refresh();
  }

  submit(): void {
    const model = this.#model;
    const finish = () => this.#open--;
    const fail = (error: unknown) => {
      finish();
      this.#note(error);
    };
    this.#open++;
    if (this.#version === 'v2') {
      model.submitChanges({ success: finish, error: fail });
    } else {
      model.submitBatch('changes').then(finish, fail);
    }
  }

  /** The messages that the page shows. */
  takeMessages(): string[] {
    const messages = this.#messaging.getMessageModel().getData();
    const texts = messages.map((message: any) => message.getMessage());
    this.#messaging.removeMessages([...messages]);
    return texts;
  }

  close(): void {
    this.#list.destroy();
    this.#model.destroy();
  }

  #attempt(work: () => void): boolean {
    try {
      work();
      return true;
    } catch (error) {
      this.#note(error);
      return false;
    }
  }

  #note(error: any): void {
    if (error) {
      this.failures.push(String(error.message));
    }
  }

  get #inputs(): any[] {
    return this.#list.getItems().map((item: any) => item.getContent()[0]);
  }
}
