using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

public interface ILoadingDialogView : IDialogView;

/// <summary>Shows a loading indicator, but only if loading takes longer than a moment.</summary>
internal sealed class LoadingDialogView : ViewAbstract, ILoadingDialogView
{
    protected override UiBuilder Build() => Ui.Box("loading", Styles.Blocker).Fill().With<Modal>().With<DelayedContent>().Children(
        Ui.Shade("shade").With<DialogBesideImage>().Hidden().Children(
            Ui.Box("sheet", Styles.Sheet).With<PopIn>().Column().Children(Ui.WaitingAnimation())));
}
