import { ServiceKey } from '~/base/services.ts';
import { cellTurns } from './cells/cell_turns.ts';
import { DatabaseController } from './database_controller.ts';

interface Known {
  readonly database: DatabaseController;
  holders: number;
  isOpen: boolean;
}

/** The open views of databases by id. Pages, tabs and embedded blocks that show the same view share one. */
export class OpenDatabases {
  readonly #known = new Map<string, Known>();

  /** It is opened as soon as someone holds it. */
  get(viewId: string): DatabaseController {
    return this.#get(viewId).database;
  }

  /** Keeps the view open until the function that it returns is called. */
  hold(viewId: string): () => void {
    const known = this.#get(viewId);
    known.holders += 1;
    if (!known.isOpen) {
      known.isOpen = true;
      void known.database.open();
    }
    return () => {
      known.holders -= 1;
      // A page that takes the place of another holds the view a moment later.
      setTimeout(() => this.#closeUnheld(known));
    };
  }

  async dispose(): Promise<void> {
    for (const known of this.#known.values()) known.holders = 0;
    await Promise.all([...this.#known.values()].map(this.#closeUnheld));
  }

  #get(viewId: string): Known {
    const known = this.#known.get(viewId) ?? {
      database: new DatabaseController(viewId),
      holders: 0,
      isOpen: false,
    };
    this.#known.set(viewId, known);
    return known;
  }

  readonly #closeUnheld = async (known: Known): Promise<void> => {
    if (known.holders > 0 || !known.isOpen) return;
    known.isOpen = false;
    await known.database.close();
  };
}

export const openDatabasesKey = new ServiceKey<OpenDatabases>('OpenDatabases', {
  make: () => {
    // Made first, as services end in the order in which they were made: cells are stored before tables close.
    cellTurns();
    return new OpenDatabases();
  },
  dispose: (databases) => databases.dispose(),
});
