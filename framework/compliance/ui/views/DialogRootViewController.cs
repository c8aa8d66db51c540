using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <inheritdoc cref="IDialogRootViewController"/>
public sealed class DialogRootViewController : Component, IDialogRootViewController
{
    /// <summary>How long the last window stays visible, because the result of one dialog often opens the next dialog a frame later.</summary>
    private const int FramesUntilNext = 2;
    private SceneObject? _window;
    private int _framesLeft;

    /// <summary>The canvas of the dialogs. It is drawn above everything else unless its sorting order is changed.</summary>
    public Canvas MainCanvas { get; private set; } = null!;

    public bool IsPrototype { get; private set; }

    /// <summary>The image with the name of the game.</summary>
    public string Logo => IsPrototype ? "fruits/tomato" : "title/logo";

    /// <summary>The logo at the age gate. Null if the start screen behind it already shows the name of the game.</summary>
    public string? LogoAgeGate => IsPrototype ? Logo : null;

    /// <summary>Creates a root view that fills the whole window. The root view is hidden until a dialog opens.</summary>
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

    /// <summary>Replaces the visible window. If the new window is null, hides the old one, unless another window opens in the next frame.</summary>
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

    /// <summary>Returns the view of this type. Each view is created once and used by all dialogs of its type.</summary>
    private T View<T>()
        where T : ViewAbstract, new() => Object.Get<T>() ?? Object.Add(new T());
}
