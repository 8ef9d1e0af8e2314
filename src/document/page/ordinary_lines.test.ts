/*
 * Types everyday lines in eight languages into a fresh page and expects the page to hold exactly
 * what was typed, with no sign turned into formatting and no name behind "@" turned into a
 * mention. Each language runs twice, letter by letter and in the larger pieces of a phone's
 * keyboard. Before each run the settings and services are made anew; then openPage builds the
 * editor, the menu and the dispatcher, type feeds the pieces through them, and written reads the
 * page back. The lines of one language share a page, so each follows from where the last ended.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { services } from '~/base/services.ts';
import { send } from '~/bridge/dispatch.ts';
import { answerOf } from '~/database/testing/database_in_memory.ts';
import { standardCharacterShortcuts } from '~/editor/commands/standard_character_shortcuts.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import { caretAt } from '~/editor/core/selection.ts';
import { isInsert } from '~/editor/core/text_operation.ts';
import { EditorServiceKeys } from '~/editor/services/editor_service_keys.ts';
import type { EditorGeometry } from '~/editor/services/geometry/editor_geometry.ts';
import { applyTyping } from '~/editor/services/input/typing.ts';
import { CommandDispatcher } from '~/editor/services/keyboard/command_dispatcher.ts';
import { editorWith } from '~/editor/services/testing/check_edit.ts';
import { block } from '~/editor/services/testing/stored_blocks.ts';
import { AppearanceSettings, appearanceSettingsKey } from '~/settings/appearance_settings.ts';
import { defaultTheme } from '~/ui_kit/theme/built_in_themes.ts';
import { setLocale } from '~/ui_kit/translations/index.ts';
import { PageTypeRegistry, pageTypesKey } from '~/workspace/pages/page_types.tsx';
import { WorkspaceInMemory } from '~/workspace/testing/workspace_in_memory.ts';
import { inlineActionShortcuts } from '../mentions/inline_actions/inline_action_shortcuts.ts';
import { InlineActionsMenu } from '../mentions/inline_actions/inline_actions_menu.ts';
import { mentionsIn } from '../mentions/mentions_in.ts';

/**
 * vi.mock is moved above the imports, so the object that its factory returns has to be hoisted as
 * well. Its height is what the tests change: 0 for typing by keys, 300 for a keyboard on the
 * screen.
 */
const keyboard = vi.hoisted(() => ({ height: 0 }));
vi.mock('~/platform/soft_keyboard.ts', () => ({ softKeyboard: () => keyboard }));

/** Lines whose signs aren't meant to format anything, by the language of the app. */
const lines: Readonly<Record<string, readonly string[]>> = {
  en: [
    'Desk 120*60*75',
    'Boards: 2 *3*4 and 6 * 4 * 2',
    '(a+b)*(c+d)*2 = 48',
    '12 €*3*2 = 72 €',
    '2**10 = 1024, 3**2 = 9',
    'Price* and delivery*',
    'Price*, delivery* (*both without tax)',
    'Rated **** by us, *** by others',
    '~5 km there and ~10 km back',
    'It takes ~5 min/~10 min',
    'Lengths: ~5,~10,~15',
    '10~20 people, 3~4 cars',
    'Mon~Fri 9~5, Sat~Sun 10~2',
    'Pages 10-20, 5--7 and 1990–2000',
    'Name: ____ Tel: ____',
    '______________ (signature)',
    'Name:____Tel:____',
    'Date: __/__/20__ Time: __:__',
    'Date: __-__-20__ No. ___',
    'I, ________, owe ________ the sum of $____.',
    'H_ngm_n',
    'my_file_name.txt, other_file_name.txt',
    'IMG_2027_04_05.jpg and IMG_2027_04_06.jpg',
    '*.txt and *.pdf',
    'src/*.ts, src/*.css',
    '*.txt,*.pdf',
    'http://x.y/~ann/~bob',
    'https://a.org/one_two_three?x=*&y=*',
    'https://a.org/red--blue--green',
    '~/notes and ~/photos',
    'C:\\Users\\Ann\\My_Files\\a_b.txt',
    'C:\\old\\_new, C:\\temp\\*.txt and D:\\_old_\\*.*',
    '\\\\server\\share\\_old\\~backup~',
    'copy C:\\*.txt D:\\*.txt',
    'ann_lee@example.com, bob_ray@example.com',
    'git --amend',
    'npm test --watch=false',
    'ls --all --size',
    'x <= 5, y >= 3, a <=> b, a ==> b',
    'if (a && b || !c) return;',
    'Rock`n`Roll, that`s it',
    '3 apples @1.20, 2 pears @0.80',
    '5 pcs @$3.50 each',
    'Lunch @12:30',
    'Lunch @ 12:30',
    'Call @noon',
    'Meet at 5pm @5',
    'Dinner @7pm',
    'Coffee with @Jo',
    'Lunch with @Tom',
    'Thanks @Sun and @Ari',
    'Ask @Mar',
    'Ask @may',
    'Ring @Ben on Tuesday',
    'Follow @velo_club',
    'Write to @',
    'ann@example.com',
    '$1,200.50 + $300 = $1,500.50',
    '50% off / 20% off',
    '6\' 2" x 3\' 4"',
    'A/B, and/or, 24/7, 1/2 cup',
    '#1 choice, C# and F#',
    'Tom & Jerry <3 :-) ;-* :*',
    'A[x], b[ ], see [1]',
    'Let x = [1,2](3), y = f[i](12.50)',
    'Forward calls: *21*5550100#, balance: *100*1#',
    'm*n*k, a*b + c*d, 3 *4*5',
    '5* hotel/4* hotel, f**k this s**t',
    '~$5,~$10, ca. ~100 or ~200.',
    '*/5 * * * * backup',
    'rm -rf ~/a/* ~/b/*',
    '**/*.ts, **/*.css',
    'a -> b --> c <-- d <-> e',
    'Password: a*b_c~d`e and x*y_z~w`v',
    'see (a) and (b)',
    'A + B = C, 1 + 1 = 2',
    'Really?! Yes... "so" he said',
    "It's 5 o'clock, don't be late",
    'Total: 3*12.50 + 2*8 = 53.50',
    'Size (W*H*D): 60*80*40',
    'Yes [ ] No [ ] Maybe [ ]',
    '25 km /h, 2 € /photo',
    '10 people /table',
    '$5 /page',
    '(555) 010-0123, +1 555 010 0123',
    '1600 Park Ave., Apt. 3B',
    'J. R. Smith',
    '-5 degrees outside, -20% today only',
    '12:30 - 14:00 lunch',
    'Meet @ the pub',
    'pick up @ 5:15 pm',
    'Thanks @June and @April',
    'Call @Mark, @Will and @Dawn',
    'met @Summer yesterday',
    'SELECT * FROM a WHERE b = *;',
    'O_o ^_^ -_- *_*',
    '* * *',
    '- - - cut here - - -',
  ],
  'de-DE': [
    'Regal 80*30*180 cm',
    'ca. ~5 km hin und ~10 km zurück',
    'Name: ____ Tel.: ____',
    'Datum: __.__.20__ Uhrzeit: __:__ Uhr',
    'Am ___.___.20___ in __________',
    'Preis* und Versand* (*inkl. MwSt.)',
    'Zahn*ärzte und Lehrer*innen, Schüler*innen',
    'Kolleg_innen und Kund_innen',
    'Liebe Nachbar*innen, liebe Freund*innen!',
    'Mir geht`s gut, wie geht`s dir?',
    'Müll am 5. April 2027, 16:30 Uhr',
    '5. April 2027, 16:30 Uhr',
    '24. Dez. Oma',
    '31. Mai',
    'Mo-Fr 8-18 Uhr, Sa 9-13 Uhr',
    'Miete 850,00 € + 120,50 € = 970,50 €',
    '3 Äpfel @1,20 €',
    'Essen @12:30',
    'Essen @12 Uhr',
    'Kaffee mit @Ute',
    'Grüße an @Mia',
    'Treffen mit @Don und @Mi',
    'Frag @Sam',
    'Frag @Jan',
    'Anruf @Tag',
    'Rechnung_2027_04.pdf, Rechnung_2027_05.pdf',
    '„So“, sagte er, ‚ist es‘',
    'Haupt- und Nebenfach, An-/Abreise',
    'Hauptstr. 5/7, 10115 Berlin',
    'Tel. 030/123 45-67',
    'siehe § 5 Abs. 2 Nr. 3',
    '14.30 Uhr Zahnarzt',
    '8.4. Chor, 19 Uhr',
    'J. W. Goethe, Frankfurt a. M.',
    '5,- €, 5,-- € und -,50 €',
    'Danke @Mai und @Sonne',
    'Danke @Fr. Müller',
    'Treffen @Heute-Show',
    'IBAN DE02 1203 0000 0000 2020 51',
  ],
  'fr-FR': [
    'Table 120*60*75',
    '~5 km aller et ~10 km retour',
    'Nom : ____ Tél. : ____',
    'Date : __/__/20__ à __ h __',
    'Fait à ________, le ________',
    'Rendez-vous à 16h05, fin à 17h30',
    'Loyer : 1 200,50 € + 80 € = 1 280,50 €',
    'Prix* et livraison* (*TTC)',
    'Déjeuner @12:30',
    'Déjeuner @12h30',
    'Café avec @Mar',
    'Café avec @Sam',
    'Merci à @Jeu',
    'Dîner chez @Ana',
    'Appeler @Main',
    '« Bonjour », dit-elle ; « entrez ! »',
    "L'été, aujourd'hui, c'est-à-dire",
    'facture_avril_2027.pdf, facture_mai_2027.pdf',
    '12, rue de la Paix, 75002 Paris',
    'Les étudiant*es et les enseignant*es',
    'Tél. 01 23 45 67 89',
    '1er avril : poisson',
    'M. Dupont et Mme Martin, n° 5, 2e étage',
    'Merci @Avril et @Juin',
    'RDV @9h',
    'Appeler @Marc et @Juliette',
  ],
  'es-VE': [
    'Mesa 120*60*75',
    '~5 km de ida y ~10 km de vuelta',
    'Nombre: ____ Tel.: ____',
    'Fecha: __/__/20__ Hora: __:__',
    'Café con @Ana',
    'Café con @Mar',
    'Cena con @Sol',
    'Gracias a @Dom y @Lun',
    'Comida @14:30',
    'Comida @14h',
    'Alquiler: 1.200,50 € + 80 € = 1.280,50 €',
    '¿Qué? ¡No! «Sí», dijo',
    'Precio* y envío* (*IVA incluido)',
    'Lun-Vie 9-14 h, Sáb 10-13 h',
    'Calle Mayor, 5, 3.º B, 28013 Madrid',
    'factura_abril_2027.pdf, factura_mayo_2027.pdf',
    'Amig*s y compañer*s, amig@s y tod@s',
    'Gracias @Abril y @Julio',
    'Llamar a @Mariana, @Marta y @Juan',
    'Cena @Hoy Sí',
    'S/. 50, $ 20 y Bs. 30',
    '1.º piso, n.º 5, pág. 12',
  ],
  'ja-JP': [
    '机 120*60*75',
    '価格*、送料*(*税別)',
    '単価100円*3個*2箱=600円',
    '行き~5km、帰り~10km',
    '月~金 9時~17時、土~日 10時~15時',
    '10:00~12:00、13:00~15:00',
    '〒100-0001 東京都千代田区1-2-3',
    '氏名:____ 電話:____',
    '氏名____電話____',
    '20__年__月__日',
    '会費:¥1,200、￥3,000',
    '昼食@12:30',
    '昼食 @12:30',
    'コーヒー @あき',
    'お礼 @金',
    '連絡 @まり',
    '請求書_2027_04.pdf、請求書_2027_05.pdf',
    'こんにちは(*^_^*)',
    'またね(´・ω・`)(´・ω・`)',
    '「はい」と言った。',
    '4月5日(月)16時30分',
    '03-1234-5678',
    '*印は必須',
    '(T_T) (>_<) m(_ _)m',
    '(^_^)/~~~',
    'ありがとう@明日香',
    '集合 @8時',
    '2027/04/05(月)',
  ],
  'it-IT': ['Caffè con @Gio', 'Grazie a @Mar e @Dom', 'Pranzo @12:30'],
  'pt-BR': ['Café com @Mar', 'Obrigado, @Sex', 'Almoço @12h30'],
  'vi-VN': ['Cà phê với @Mai', 'Cảm ơn @Nay', 'Ăn trưa @12h30'],
};

let state: EditorState;
let menu: InlineActionsMenu;
let dispatcher: CommandDispatcher;

// Vitest runs this outer hook before the one inside describe.each, so the workspace has started by
// the time the language is sent to it.
beforeEach(async () => {
  await WorkspaceInMemory.start();
  const looks = answerOf(await send('GetAppearanceSetting'));
  const formats = answerOf(await send('GetDateTimeSettings'));
  services.register(appearanceSettingsKey, () => new AppearanceSettings(looks, formats, defaultTheme));
  services.register(pageTypesKey, () => new PageTypeRegistry(new Map()));
});

/**
 * Starts with one paragraph and the caret in it, so that the first typed line is the first child
 * of the root and the count of children can tell when Enter has added the next.
 */
function openPage(): void {
  state = editorWith([block('paragraph', '')], caretAt([0]));
  // There is no layout here to measure, so the geometry is a stub of two methods. The cast hides
  // from the type checker that the others are absent: code that calls one of them fails at run
  // time.
  const geometry = { caretRect: () => ({}), textDirection: () => 'ltr' } as unknown as EditorGeometry;
  state.services.put(EditorServiceKeys.geometry, geometry);
  menu = new InlineActionsMenu(state);
  menu.attach();
  dispatcher = new CommandDispatcher(state);
  dispatcher.shortcuts = {
    commands: [],
    characters: [...inlineActionShortcuts, ...standardCharacterShortcuts],
  };
}

function type(pieces: Iterable<string>): void {
  for (const text of pieces) {
    // The caret is read again for each piece, because the last one moved it and a shortcut may
    // have changed the text around it. Start and end are equal, so nothing is replaced: after
    // "Desk" the blank goes in from 4 to 4.
    const at = state.selection!.end.offset;
    applyTyping(state, dispatcher, { start: at, end: at, text });
  }
}

/** What stands in the page, line by line: a stretch with looks of its own stands in brackets. */
const written = () =>
  state.document.root.children.map(({ delta }) =>
    delta!.operations
      .filter(isInsert)
      .map(({ insert, attributes }) => (attributes ? `<${insert}>` : insert))
      .join(''),
  );

describe.each(Object.entries(lines))('ordinary lines in "%s" read as they were typed', (locale, typed) => {
  beforeEach(async () => {
    // A locale without a country, such as "en", splits into one part and leaves countryCode
    // undefined; "de-DE" gives "de" and "DE".
    const [languageCode, countryCode] = locale.split('-');
    await send('SetAppearanceSetting', { locale: { languageCode, countryCode } });
    await setLocale(locale);
  });

  // Each row holds the test's name, the keyboard's height and the function that cuts a line. The
  // second pattern takes a run of letters and digits, or one other sign with a blank behind it if
  // there is one: "Price* and" becomes "Price", "* " and "and". As each sign fits one of the two,
  // the pieces joined give the whole line again.
  test.each([
    // Each letter comes alone, and a list opens behind "@".
    ['by keys', 0, (line: string) => line],
    // Whole words come at once, and signs together with the blank behind them.
    ['by a phone’s keyboard', 300, (line: string) => line.match(/[\p{L}\p{N}]+|[^\p{L}\p{N}] ?/gu)!],
  ])('%s', async (_, height, inPieces) => {
    // The mocked object outlives the test, so the height is set each time; otherwise 300 would
    // still be there when the next language starts by keys. It is set before openPage, so that the
    // menu finds it from the beginning.
    keyboard.height = height;
    openPage();
    for (const [index, line] of typed.entries()) {
      type(inPieces(line));
      // The menu gets Enter first, since an open menu may take it to insert the chosen entry. Only
      // when press reports that it didn't use the key does Enter go on to the dispatcher.
      if (!menu.press('Enter', false)) dispatcher.enter();
      // Enter adds no line when it has inserted a mention.
      const { root } = state.document;
      // The first line leaves two children, the second three, and so on, hence index + 1 as the
      // bound. The check for a mention ends the wait when Enter went to the menu; the comparison
      // below then shows the difference, instead of the wait running out here.
      await expect.poll(() => root.children.length > index + 1 || mentionsIn(root).length > 0).toBe(true);
    }
    // The entry added at the end is the paragraph that the last Enter opened. A stretch with
    // attributes comes back in brackets, so formatting fails the test even if all signs are still
    // there. The type of a block isn't compared, only its text.
    expect(written()).toEqual([...typed, '']);
  });
});
