import type english from '../../../assets/translations/en.json';

type Plural = 'zero' | 'one' | 'two' | 'few' | 'many' | 'other';
type Singular<Key extends string> = Key extends `${infer Name}_${Plural}` ? Name : Key;

type KeysOf<Texts> = {
  [Key in keyof Texts & string]: Texts[Key] extends string ? Singular<Key> : `${Key}.${KeysOf<Texts[Key]>}`;
}[keyof Texts & string];

/** Every dotted key that assets/translations/en.json holds: a missing one is an error of the type check. */
export type TextKey = KeysOf<typeof english>;
