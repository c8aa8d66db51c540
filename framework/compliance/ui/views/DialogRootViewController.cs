using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <inheritdoc cref="IDialogRootViewController"/>
public sealed class DialogRootViewController : Component, IDialogRootViewController
{
    /// <summary>The answer to one dialog often opens the next one, a frame later.</summary>
    private const int FramesUntilNext = 2;
    private SceneObject? _window;
    private int _framesLeft;

    /// <summary>Lies above all else unless it is told otherwise.</summary>
    public Canvas MainCanvas { get; private set; } = null!;

    public bool IsPrototype { get; private set; }

    /// <summary>The picture with the game's name.</summary>
    public string Logo => IsPrototype ? "fruits/tomato" : "title/logo";

    /// <summary>The name at the age gate, if it needs one: that of the game stands in the picture behind it.</summary>
    public string? LogoAgeGate => IsPrototype ? Logo : null;

    /// <summary>A new root, hidden until it has something to show. It fills the whole window, in whatever shape that is.</summary>
    public static DialogRootViewController Load()
    {
        var root = new DialogRootViewController();
        Ui.Canvas("Compliance").Out(out Canvas canvas).With(root).Wake();
        (canvas.Mode, canvas.SortingOrder) = (CanvasMode.Window, short.MaxValue);
        root.MainCanvas = canvas;
        root.Object.KeepAcrossScenes();
        root.Object.SetActive(false);
        return root;
    }

    public void SetIsPrototype(bool value) => IsPrototype = value;

    public IAgeSelectionView GetAgeSelectionView() => View<AgeSelectionView>();

    public IErrorDialogView GetErrorDialogView() => View<ErrorDialogView>();

    public ITOSDialogView GetTOSDialogView() => View<TOSDialogView>();

    public ILoadingDialogView GetLoadingDialogView() => View<LoadingDialogView>();

    public IHardAgeGateDialogView GetHardAgeGateDialogView() => View<HardAgeGateDialogView>();

    public ICCPAConsentView GetCCPAConsentView() => View<CCPAConsentDialogView>();

    public IPrivacySettingsDialogView GetPrivacySettingsDialogView() => View<PrivacySettingsDialogView>();

    public IShowPersonalDataDialogView GetShowPersonalDataDialogView() => View<ShowPersonalDataDialogView>();

    public IShowPersonalDataDialogView GetShowPersonalDataConfirmationDialogView() => View<ShowPersonalDataConfirmationDialogView>();

    public IShowPersonalDataDialogView GetShowPersonalDataSuccessDialogView() => View<ShowPersonalDataSuccessDialogView>();

    public IDeletePersonalDataDialogView GetDeletePersonalDataDialogView() => View<DeletePersonalDataDialogView>();

    public IDeletePersonalDataDialogView GetDeletePersonalDataConfirmationDialogView() => View<DeletePersonalDataConfirmationDialogView>();

    public IDeletePersonalDataDialogView GetDeletePersonalDataSuccessDialogView() => View<DeletePersonalDataSuccessDialogView>();

    public IPolicyChangeDialogView GetPolicyChangeDialogView() => View<PolicyChangeDialogView>();

    public ISunsetDialogView GetSunsetDialogView() => View<SunsetDialogView>();

    public IGDPRDialogView GetGDPRDialogView() => View<GDPRDialogView>();

    public IVPPADialogView GetVPPADialogView() => View<VPPADialogView>();

    public void DestroyAll() => Object.Destroy();

    /// <summary>Shows a window in place of the one before. Without one, that goes, unless another takes its place by the next frame.</summary>
    public void SetActiveCanvas(UiBuilder? canvas)
    {
        if (canvas == null)
        {
            _framesLeft = FramesUntilNext;
            return;
        }

        if (!_window.Exists())
        {
            Sounds.Play("uiwindowopen");
        }

        _framesLeft = 0;
        Object.SetActive(true);
        var before = _window;
        _window = canvas.Wake(Object);
        before?.Destroy();
    }

    protected override void OnLateUpdate()
    {
        if (_framesLeft > 0 && --_framesLeft == 0)
        {
            _window?.Destroy();
            _window = null;
            Object.SetActive(false);
            Sounds.Play("uiclose");
        }
    }

    /// <summary>A view is made once and serves all dialogs of its kind.</summary>
    private T View<T>()
        where T : ViewAbstract, new() => Object.Get<T>() ?? Object.Add(new T());
}
