using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

public interface ILoadingDialogView : IDialogView;

/// <summary>Shows itself only when the wait takes a moment.</summary>
internal sealed class LoadingDialogView : ViewAbstract, ILoadingDialogView
{
    protected override UiBuilder Build() => Ui.Box("loading", Styles.Blocker).Fill().With<Modal>().With<LateSight>().Children(
        Ui.Shade("shade").With<BesidePicture>().Hidden().Children(
            Ui.Box("sheet", Styles.Sheet).With<PopIn>().Column().Children(Ui.Wait())));
}
