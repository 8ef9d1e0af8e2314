import { memo } from 'react';
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { caretAt } from '~/editor/core/selection.ts';
import type { BlockComponentBuilders } from '~/editor/services/blocks/block_component_builder.ts';
import { EditorRichText } from '~/editor/services/blocks/editor_rich_text.tsx';
import { useTextDirection } from '~/editor/services/blocks/text_block.tsx';
import type { TextDirection } from '~/editor/services/blocks/text_direction.ts';
import { useNode } from '~/editor/services/blocks/use_node.ts';
import { useSections } from '~/editor/services/blocks/use_sections.ts';
import { useEditorView } from '~/editor/services/editor_context.ts';
import { EditorServiceKeys } from '~/editor/services/editor_service_keys.ts';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { addressOf } from '~/ui_kit/stack/address.ts';
import { pushForResult } from '~/ui_kit/stack/navigation.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { MobileBlockActionButtons } from '../../block_actions/mobile_block_action_buttons.tsx';
import { makeRoom } from '../../toolbar/open_text_sheet.tsx';
import { codeOf, languageOf } from './code.ts';
import css from './code_block.module.css';
import colors from './code_colors.module.css';
import { languageName, listedLanguage } from './code_languages.ts';
import type { CodeLine } from './code_lines.ts';
import { useCodeLines } from './use_code_lines.ts';

export default {
  code: ({ node }) => <CodeBlock node={node} />,
} satisfies BlockComponentBuilders;

function CodeBlock({ node }: { node: Node }) {
  const stored = languageOf(node);
  return (
    <CodeCard node={node} language={stored && listedLanguage(stored)} direction={useTextDirection(node)} />
  );
}

interface CodeProps {
  node: Node;
  language: string | null;
  direction: TextDirection;
}

/** All around the code. A letter leaves it as it is. */
const CodeCard = memo(function CodeCard({ node, language, direction }: CodeProps) {
  const { state, editable } = useEditorView();
  const name = languageName(language ?? 'auto');
  return (
    <div className={css.place}>
      <MobileBlockActionButtons node={node} direction={direction}>
        <div className={css.card} dir={direction}>
          <TapArea
            className={css.language}
            label={`${t('titleBar.language')}: ${name}`}
            disabled={!editable}
            onTap={() => void chooseLanguage(state, node)}
          >
            <StyledText overflow="ellipsis">{name}</StyledText>
            <SvgIcon icon="16x/arrow_down" size={16} />
          </TapArea>
          <CodeText node={node} language={language} direction={direction} />
        </div>
      </MobileBlockActionButtons>
    </div>
  );
});

function CodeText({ node, language, direction }: CodeProps) {
  useNode(node);
  const lines = useCodeLines(codeOf(node), language);
  const sections = useSections(lines, sectionSize);
  return (
    <EditorRichText
      node={node}
      direction={direction}
      style={{ padding: '0 var(--beside-code) 36px' }}
      drawnText={sections.map((section) => <Lines key={section.key} lines={section.items} />)}
    />
  );
}

/** So many lines are drawn together. A letter then concerns only its own few, and not each line of a long code. */
const sectionSize = 10;

/** Off the screen the browser passes over them. The height is a guess until they have been there. */
const Lines = memo(({ lines }: { lines: readonly CodeLine[] }) => (
  <div className={css.lines} style={{ containIntrinsicBlockSize: `auto ${guessedHeight(lines)}px` }}>
    {lines.map((line) => (
      <Line key={line.id} line={line} />
    ))}
  </div>
));

const guessedHeight = (lines: readonly CodeLine[]): number =>
  lines.reduce((height, { text }) => height + 24 * (1 + Math.floor(text.length / 40)), 0);

/** With an element for each line, a letter costs the browser one line, however long the code is. */
const Line = memo(({ line }: { line: CodeLine }) => (
  <div>
    {line.runs.map(({ text, scopes }, index) => {
      const look = lookOf(scopes);
      if (!look) return text;
      return (
        // biome-ignore lint/suspicious/noArrayIndexKey: a run is nothing but its place and its letters
        <span key={index} className={look}>
          {text}
        </span>
      );
    })}
  </div>
));

/** The innermost scope that has a colour of its own. */
const lookOf = (scopes: string): string | undefined =>
  colors[scopes.split(' ').findLast((scope) => colors[scope]) ?? ''];

async function chooseLanguage(state: EditorState, node: Node): Promise<void> {
  const stored = languageOf(node);
  const comeBack = makeRoom(state, { block: node });
  const chosen = await pushForResult<string>(
    addressOf('/code_language_picker', stored ? { language: listedLanguage(stored) } : {}),
  );
  comeBack();
  if (!chosen || state.getNodeAtPath(node.path) !== node) return;
  const transaction = createTransaction(state);
  transaction.updateNode(node, { language: chosen === 'auto' ? null : chosen });
  // A text that is only being read gets no caret.
  if (state.selection) transaction.afterSelection = caretAt(node.path, node.delta?.length ?? 0);
  state.apply(transaction);
  state.services.get(EditorServiceKeys.scrollService)?.keepInSight(node);
}
