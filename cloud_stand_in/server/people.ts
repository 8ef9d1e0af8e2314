import { randomUUID } from 'node:crypto';

/** Somebody with an account, as in the table "vq_user". */
export interface Person {
  readonly uid: number;
  readonly uuid: string;
  readonly name: string;
  readonly email: string;
  /** Tells the right encryption secret from others; empty while the account isn't encrypted. */
  encryption_sign: string;
}

/** Everybody who has an account. The first two can sign in with a tap. */
export class People {
  readonly #all: Person[] = [];
  readonly #passwords = new Map<Person, string>();

  constructor() {
    this.add('Ada Winter', 'ada@example.com');
    this.add('Noor Haddad', 'noor@example.com');
  }

  get known(): readonly Person[] {
    return this.#all.slice(0, 2);
  }

  add(name: string, email: string, password?: string): Person {
    const person = { uid: 1001 + this.#all.length, uuid: randomUUID(), name, email, encryption_sign: '' };
    this.#all.push(person);
    if (password) this.#passwords.set(person, password);
    return person;
  }

  find<Key extends keyof Person>(key: Key, value: Person[Key] | null): Person | undefined {
    return this.#all.find((person) => person[key] === value);
  }

  hasPassword(person: Person, password: string): boolean {
    return this.#passwords.get(person) === password;
  }
}
