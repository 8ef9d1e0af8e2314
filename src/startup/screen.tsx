import { type ComponentType, Fragment, type ReactNode, useEffect, useState } from 'react';
import { PlainTextButton } from '~/ui_kit/elements/text_buttons.tsx';
import { Waiting } from '~/ui_kit/elements/waiting.tsx';
import { usePage } from '~/ui_kit/stack/use_page.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { isWide, useIsWide } from '~/ui_kit/wide/is_wide.ts';
import { TryAgainButton } from './offline/try_again_button.tsx';
import { ErrorBoundary } from './problem/error_boundary.tsx';
import { ExportLogButton } from './problem/export_log_button.tsx';
import { ProblemPage } from './problem/problem_page.tsx';

/** A screen whose program is loaded when the screen is first drawn, or before. */
export class Screen<Props extends object = object> {
  readonly #load: () => Promise<ComponentType<Props>>;
  program: ComponentType<Props> | undefined;

  constructor(load: () => Promise<ComponentType<Props>>) {
    this.#load = load;
  }

  async load(): Promise<ComponentType<Props>> {
    this.program ??= await this.#load();
    return this.program;
  }

  readonly draw = (props = {} as Props): ReactNode => (
    <ScreenBoundary>
      <ScreenPlace screen={this} props={props} />
    </ScreenBoundary>
  );
}

/** Shows a problem in place of a screen that can't be loaded or drawn, while the other pages go on. */
export const ScreenBoundary = ({ children }: { children: ReactNode }) => (
  <ErrorBoundary fallback={(_, tryAgain) => <ScreenProblem tryAgain={tryAgain} />}>{children}</ErrorBoundary>
);

interface TwoLooks {
  readonly wide: Screen;
  readonly narrow: Screen;
}

/** What a route needs of a screen, however many looks that has. */
export type PageScreen = Pick<Screen, 'draw' | 'load'>;

/** A page that has a look of its own in a wide window. Only the one that shows is loaded. */
export const inTwoLooks = (looks: TwoLooks): PageScreen => ({
  draw: () => <InTwoLooks {...looks} />,
  load: () => (isWide() ? looks.wide : looks.narrow).load(),
});

function InTwoLooks({ wide, narrow }: TwoLooks) {
  const look = useIsWide() ? wide : narrow;
  return <Fragment key={look === wide ? 'wide' : 'narrow'}>{look.draw()}</Fragment>;
}

/** React's own way to wait would hold the screen back for 300 ms after its program has come. */
function ScreenPlace<Props extends object>({ screen, props }: { screen: Screen<Props>; props: Props }) {
  const [Program, setProgram] = useState(() => screen.program);
  const [failure, setFailure] = useState<{ error: unknown }>();
  useEffect(() => {
    if (Program) return;
    screen.load().then(
      (program) => setProgram(() => program),
      (error) => setFailure({ error }),
    );
  }, [screen, Program]);
  if (failure) throw failure.error;
  return Program ? <Program {...props} /> : <Waiting />;
}

function ScreenProblem({ tryAgain }: { tryAgain: () => void }) {
  const page = usePage();
  return (
    <ProblemPage title={t('start.pageFailed')} message={t('start.pageFailedHint')}>
      <TryAgainButton onTap={tryAgain} />
      {page.path !== '/home' && <PlainTextButton text={t('button.back')} onPressed={() => page.close()} />}
      <ExportLogButton />
    </ProblemPage>
  );
}
