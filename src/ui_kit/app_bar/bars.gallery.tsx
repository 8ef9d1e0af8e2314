/*
 * Gallery samples of the app bar with each of its leading buttons, and of the message bar with and
 * without a cancel button. The bars stand in a PreviewLayer, while the messages are drawn as plain
 * Bar elements, without going through showMessage.
 */
import { Sample } from '../gallery/sample.tsx';
import { Bar } from '../message_bar/message_bar.tsx';
import { PreviewLayer } from '../stack/preview_layer.tsx';
import { AppBarDoneButton, AppBarMoreButton, FilledDoneButton } from './app_bar_buttons.tsx';
import { NuvexAppBar } from './nuvex_app_bar.tsx';

/**
 * Done and more buttons require a handler. The leading buttons get none, so they keep their own
 * defaults.
 */
const nothing = () => {};

export default function Bars() {
  return (
    <>
      <Sample name="NuvexAppBar: back, close, cancel">
        <PreviewLayer height={150}>
          <NuvexAppBar titleText="Settings" actions={<AppBarMoreButton onTap={nothing} />} />
          <NuvexAppBar
            leadingType="close"
            titleText="Language"
            actions={<FilledDoneButton onTap={nothing} />}
          />
          <NuvexAppBar
            leadingType="cancel"
            titleText="New property"
            showDivider={false}
            actions={<AppBarDoneButton onTap={nothing} />}
          />
        </PreviewLayer>
      </Sample>
      <Sample name="showMessage">
        <Bar message={{ text: '“Packing list” is back where it was' }} />
        <Bar message={{ text: 'Restored', showCancel: true }} />
      </Sample>
    </>
  );
}
