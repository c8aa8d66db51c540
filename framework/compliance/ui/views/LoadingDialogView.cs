using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

public interface ILoadingDialogView : IDialogView;

/// <summary>Shows a loading indicator after a short delay, so that short operations do not show it.</summary>
internal sealed class LoadingDialogView : ViewAbstract, ILoadingDialogView
{
    protected override UiBuilder Build() => Ui.Box("loading", Styles.Blocker).Fill().With<Modal>().With<DelayedContent>().Children(
        Ui.Backdrop("shade").With<BesideImagePositioner>().Hidden().Children(
            Ui.Box("sheet", Styles.UntitledWindow).With<PopIn>().Column().Children(Ui.WaitingAnimation())));
}
