using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <inheritdoc cref="IDialogRootViewController"/>
public sealed class DialogRootViewController : Component, IDialogRootViewController
{
    /// <summary>
    /// The number of frames for which a window stays visible after its dialog has closed. The next dialog often opens one frame later.
    /// </summary>
    private const int FramesBeforeHiding = 2;
    private SceneObject? _window;
    private int _framesUntilHidden;

    /// <summary>The canvas of the dialogs. It is drawn above everything else unless its sorting order is changed.</summary>
    public Canvas MainCanvas { get; private set; } = null!;

    public bool IsPrototype { get; private set; }

    /// <summary>The resource path of the game's logo.</summary>
    public string Logo => IsPrototype ? "fruits/tomato" : "title/logo";

    /// <summary>
    /// The resource path of the logo above the age gate. Null if the start screen behind it already shows the game's name.
    /// </summary>
    public string? LogoAgeGate => IsPrototype ? Logo : null;

    /// <summary>Creates a root view that fills the whole window. The root view is hidden until a dialog opens.</summary>
    public static DialogRootViewController Load()
    {
        var root = new DialogRootViewController();
        Ui.Canvas("Compliance").StoreIn(out Canvas canvas).With(root).AddToScene();
        canvas.Mode = CanvasMode.Window;
        canvas.SortingOrder = short.MaxValue;
        root.MainCanvas = canvas;
        root.Object.KeepAcrossScenes();
        root.Object.SetActive(false);
        return root;
    }

    public void SetIsPrototype(bool value) => IsPrototype = value;

    public IAgeSelectionView GetAgeSelectionView() => GetOrCreateView<AgeSelectionView>();

    public IErrorDialogView GetErrorDialogView() => GetOrCreateView<ErrorDialogView>();

    public ITOSDialogView GetTOSDialogView() => GetOrCreateView<TOSDialogView>();

    public ILoadingDialogView GetLoadingDialogView() => GetOrCreateView<LoadingDialogView>();

    public IHardAgeGateDialogView GetHardAgeGateDialogView() => GetOrCreateView<HardAgeGateDialogView>();

    public ICCPAConsentView GetCCPAConsentView() => GetOrCreateView<CCPAConsentDialogView>();

    public IPrivacySettingsDialogView GetPrivacySettingsDialogView() => GetOrCreateView<PrivacySettingsDialogView>();

    public IShowPersonalDataDialogView GetShowPersonalDataDialogView() => GetOrCreateView<ShowPersonalDataDialogView>();

    public IShowPersonalDataDialogView GetShowPersonalDataConfirmationDialogView() =>
        GetOrCreateView<ShowPersonalDataConfirmationDialogView>();

    public IShowPersonalDataDialogView GetShowPersonalDataSuccessDialogView() => GetOrCreateView<ShowPersonalDataSuccessDialogView>();

    public IDeletePersonalDataDialogView GetDeletePersonalDataDialogView() => GetOrCreateView<DeletePersonalDataDialogView>();

    public IDeletePersonalDataDialogView GetDeletePersonalDataConfirmationDialogView() =>
        GetOrCreateView<DeletePersonalDataConfirmationDialogView>();

    public IDeletePersonalDataDialogView GetDeletePersonalDataSuccessDialogView() => GetOrCreateView<DeletePersonalDataSuccessDialogView>();

    public IPolicyChangeDialogView GetPolicyChangeDialogView() => GetOrCreateView<PolicyChangeDialogView>();

    public ISunsetDialogView GetSunsetDialogView() => GetOrCreateView<SunsetDialogView>();

    public IGDPRDialogView GetGDPRDialogView() => GetOrCreateView<GDPRDialogView>();

    public IVPPADialogView GetVPPADialogView() => GetOrCreateView<VPPADialogView>();

    public void DestroyAll() => Object.Destroy();

    /// <summary>
    /// Replaces the visible window. If the new window is null, hides the old one, unless another window opens in the next frame.
    /// </summary>
    public void SetActiveCanvas(UiBuilder? window)
    {
        if (window == null)
        {
            _framesUntilHidden = FramesBeforeHiding;
            return;
        }

        if (!_window.Exists())
        {
            Sounds.Play("uiwindowopen");
        }

        _framesUntilHidden = 0;
        Object.SetActive(true);
        var previousWindow = _window;
        _window = window.AddToScene(Object);
        previousWindow?.Destroy();
    }

    protected override void OnLateUpdate()
    {
        if (_framesUntilHidden == 0)
        {
            return;
        }

        _framesUntilHidden--;
        if (_framesUntilHidden > 0)
        {
            return;
        }

        _window?.Destroy();
        _window = null;
        Object.SetActive(false);
        Sounds.Play("uiclose");
    }

    /// <summary>Returns the view of this type. Each view is created once and used by all dialogs of its type.</summary>
    private T GetOrCreateView<T>()
        where T : ViewAbstract, new() => Object.Get<T>() ?? Object.Add(new T());
}
