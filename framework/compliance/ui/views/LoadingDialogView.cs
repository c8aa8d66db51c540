using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

public interface ILoadingDialogView : IDialogView;

/// <summary>Shows a loading indicator, but only if loading takes longer than a moment.</summary>
internal sealed class LoadingDialogView : ViewAbstract, ILoadingDialogView
{
    protected override UiPart Build() => Ui.Box("loading", Looks.Blocker).Fill().With<Modal>().With<LateSight>().Children(
        Ui.Shade("shade").With<BesidePicture>().Hidden().Children(
            Ui.Box("sheet", Looks.Sheet).With<PopIn>().Column().Children(Ui.Wait())));
}
