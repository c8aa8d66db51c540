using Kit;
using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>Tries an ad icon that is placed over a part of the panel.</summary>
public sealed class QADEUIDAPManager : QADEAdPanel, IQADESharedAdPanel
{
    private const string BelowPressed = "Button below DAP Ad view clicked";
    private const float BelowHeight = 92;
    private const int Unlimited = -1;

    public TextField? surfaceNameInputField;

    /// <summary>The part over which the icon is placed.</summary>
    public Rectangle dapReference = null!;
    public Button belowDapViewButton = null!;
    public Label deviceNameLabel = null!;

    /// <summary>Leaves the ad to itself: it loads again and again, and is seen only while nothing covers its place.</summary>
    public Toggle? frameToggle;
    private readonly EarnedReward _reward = new();
    private readonly OrientationMonitor _turns;
    private SceneObject? _frame;

    public QADEUIDAPManager() => _turns = new OrientationMonitor(this, PlaceAnew);

    private string Surface => surfaceNameInputField?.Text ?? "";

    private bool Exists => Surface.Length > 0 && Ads?.IsDAPExists(SlotName, Surface) == true;

    /// <summary>The tester names a surface before he creates the ad.</summary>
    public static UiBuilder Build()
    {
        var panel = new QADEUIDAPManager { autoCreate = false };
        return panel.Body(
            "Placement",
            Ui.Entry("Surface", out panel.surfaceNameInputField),
            panel.Steps(3, PanelSteps.Create, PanelSteps.Precache, PanelSteps.Show, PanelSteps.Hide, PanelSteps.Dispose),
            panel.Stage(250),
            Ui.Switch("Let it run by itself", out panel.frameToggle),
            panel.ImpressionButton());
    }

    /// <summary>A smaller panel, so that others fit beside it without scrolling: the icon would not move with its place.</summary>
    public static UiBuilder BuildSmall(bool isShared)
    {
        var panel = new QADEUIDAPManager { isShared = isShared, autoCreate = false };
        return panel.SmallBody(
            "Placement",
            Ui.Entry("Surface", out panel.surfaceNameInputField),
            panel.Steps(5, PanelSteps.Create, PanelSteps.Precache, PanelSteps.Show, PanelSteps.Hide, PanelSteps.Dispose),
            panel.Stage(150));
    }

    public override void Create()
    {
        if (!HasSurface())
        {
            return;
        }

        if (Exists)
        {
            AdLogger.Info("dap exists, disposing");
            var surface = Surface;
            Dispose();
            surfaceNameInputField!.Text = surface;
        }
        else
        {
            AdLogger.Info("dap doesn't exists");
        }

        Place();
        SetButtonInteractable(PanelSteps.Precache | PanelSteps.Show);
    }

    public override void Precache()
    {
        if (HasSurface() && Exists)
        {
            Ads!.PrecacheDAP(SlotName, Surface);
            Lock(true);
            SetButtonInteractable(PanelSteps.Show | PanelSteps.Dispose);
        }
    }

    public override void Show()
    {
        if (Exists)
        {
            ShowIcon();
            ShowBelow(true);
            SetButtonInteractable(PanelSteps.Show | PanelSteps.Hide | PanelSteps.Dispose);
        }
    }

    public override void Hide()
    {
        if (Exists)
        {
            Ads!.HideDAPIcon(SlotName, Surface);
            ShowBelow(false);
            SetButtonInteractable(PanelSteps.Show | PanelSteps.Dispose);
        }
    }

    public override void Dispose()
    {
        _turns.Stop();
        if (Exists)
        {
            Ads!.DestroyDAP(SlotName, Surface);
            CollectGarbage();
        }

        SetButtonInteractable(PanelSteps.Create);
        Lock(false);
        surfaceNameInputField?.Text = "";
        _reward.Forget();
        ShowBelow(false);
    }

    public void ButtonBelowClicked()
    {
        AdLogger.Info(BelowPressed);
        Tell(BelowPressed);
    }

    public void CreateForShared()
    {
        if (HasSurface() && !Exists)
        {
            Place();
        }
    }

    public void PrecacheForShared()
    {
        CreateForShared();
        if (Exists)
        {
            Ads!.PrecacheDAP(SlotName, Surface);
        }
    }

    public void ShowForShared()
    {
        CreateForShared();
        if (Exists)
        {
            ShowIcon();
        }
    }

    public void HideForShared() => Hide();

    public void DisposeForShared() => Dispose();

    public void OnFrameToggled(bool isOn)
    {
        if (isOn && !HasSurface())
        {
            frameToggle!.IsOn = false;
        }
        else if (isOn)
        {
            _frame = BuildFrame().Wake(dapReference.Object);
            Lock(true);
            SetButtonInteractable(PanelSteps.None);
        }
        else if (_frame.Exists())
        {
            _frame.Destroy();
            Dispose();
        }
    }

    protected override void OnCreated()
    {
        frameToggle?.Changed += OnFrameToggled;
        deviceNameLabel.Text = $"Device Name: <{QADEUIBannerManager.PhoneModel()}>";
        if (surfaceNameInputField == null)
        {
            AdLogger.Error("surfaceNameInputField is not assigned. Surface name input field is required for DAP creation");
        }

        ShowBelow(false);
    }

    protected override void OnDisabled()
    {
        frameToggle?.IsOn = false;
        base.OnDisabled();
    }

    protected override string? SlotOf(object? ad) => (ad as DynamicAdPlacement)?.SlotName;

    protected override void Listen(QADEManager ads)
    {
        ReportOwn(ads.OnDAPIconLoaded, "HandleDAPIconLoaded", static _ => "DAP Icon loaded.");
        ReportOwn(ads.OnDAPIconDisplayed, "HandleDAPIconDisplayed", static args => $"DAP Icon displayed at {args.SurfaceName}.");
        ReportOwn(ads.OnDAPIconClicked, "HandleOnDAPIconClicked", static args => $"DAP Icon clicked at {args.SurfaceName}.", isAutomation: true);
        ReportOwn(
            ads.OnDAPIconFailedToDisplay, "HandleDAPIconFailedToDisplay", static args => $"DAP Icon failed to display at {args.SurfaceName}.", isAutomation: true);
        ReportOwn(
            ads.OnDAPFailedMemoryThreshold,
            "HandleDAPFailedMemoryThreshold",
            static args => $"DAP failed to display at {args.SurfaceName}.: low memory at {args.Stage}");
        ReportOwn(ads.OnFullScreenAdDisplayed, "HandleFullScreenAdDisplayed", static args => $"FullScreen Ad displayed at {args.SurfaceName}");
        ReportOwn(ads.OnFullScreenAdClicked, "HandleFullScreenAdClicked", static args => $"FullScreen Ad clicked at {args.SurfaceName}");
        ReportOwn(ads.OnFullScreenAdFailedToDisplay, "HandleFullScreenAdFailedToDisplay", static args => $"FullScreen Ad Failed to display at {args.SurfaceName}");
        ReportOwn(ads.OnFullScreenAdFailedToLoad, "HandleFullScreenAdFailedToLoad", static args => $"FullScreen Ad failed to load at {args.SurfaceName}");
        ReportOwn(ads.OnFullScreenAdDismissed, "HandleFullScreenAdDismissed", static args => $"FullScreen Ad dismissed at {args.SurfaceName}");
        Hear(ads.OnFullScreenAdLoaded, static (_, args) =>
        {
            var text = $"FullScreen Ad loaded at {args.SurfaceName} onLoadedDetails {args.LoadedAdDetails?.ToString() ?? "NULL"} "
                + $"DAP Ad is of type Rewarded: {(args.IsRewardedAd ? "Yes" : "No")}";
            AdLogger.Info(text);
            Tell(text, isAutomation: true);
        });
        Hear(ads.OnCreditValidationSuccess, HandleCreditValidationSuccess);
        Hear(ads.OnCreditValidationFailure, HandleCreditValidationFailure);
    }

    /// <summary>One slot can have icons on several surfaces.</summary>
    private void ReportOwn(AdEvent<object?, DAPEventArgs> told, string name, Func<DAPEventArgs, string> describe, bool isAutomation = false) =>
        Hear(told, (ad, args) =>
        {
            if (IsOwn(ad) && (ad as DynamicAdPlacement)?.SurfaceName == Surface)
            {
                Log(name, describe(args));
                Tell(describe(args), isAutomation);
            }
        });

    private void HandleCreditValidationSuccess(CreditSuccessEventArgs credit)
    {
        if (credit.SurfaceName == Surface)
        {
            _reward.Take(credit);
            AdLogger.Info($"QADEUIDAPManager HandleCreditValidationSuccess current reward: {_reward.currentReward}");
            Tell($"Credit Validation adSlot {credit.SlotName} for surface {credit.SurfaceName} Success: {_reward.currentRewardLabel}", isAutomation: true);
        }
    }

    private void HandleCreditValidationFailure(CreditFailureEventArgs credit)
    {
        if (credit.SurfaceName == Surface)
        {
            AdLogger.Info($"QADEUIDAPManager QADEUIDAPManager failed with error[{credit.ErrorCode},{credit.ErrorMessage}");
            var text = _reward.rewardLabel.Text = $"{credit.ErrorCode} - {credit.ErrorMessage}";
            Tell($"Credit Validation adSlot {credit.SlotName} for surface {credit.SurfaceName} Failed: {text}", isAutomation: true);
        }
    }

    private bool HasSurface()
    {
        if (Surface.Length == 0)
        {
            Tell("Surface name is null or empty.");
        }

        return Surface.Length > 0;
    }

    private void Place()
    {
        Ads?.CreateDAPIcon(SlotName, Surface, Unlimited, Unlimited);
        Ads?.SetDAPIconPosition(SlotName, Surface, dapReference);
        Lock(true);
        _turns.Start();
    }

    /// <summary>Puts the icon where its reference stands on the turned screen.</summary>
    private void PlaceAnew()
    {
        Ads?.SetDAPIconPosition(SlotName, Surface, dapReference);
        if (IsOffered(PanelSteps.Hide))
        {
            Show();
        }
    }

    /// <summary>The list may have been scrolled since the icon was placed.</summary>
    private void ShowIcon()
    {
        Ads!.SetDAPIconPosition(SlotName, Surface, dapReference);
        Ads.ShowDAPIcon(SlotName, Surface);
    }

    private UiBuilder Stage(float size) => Ui.Box("stage", Styles.Dent).Wide().Row(gap: 30).Children(
        Ui.Box("place").Size(size, size + 8 + BelowHeight).Children(
            Ui.Box("reference", Styles.Stage).Size(size, size).Top().Out(out dapReference),
            Ui.Action("Below", Styles.Cream, ButtonBelowClicked).Size(size, BelowHeight).Bottom().Out(out belowDapViewButton)),
        Ui.Column(gap: 14).Grow().Children(
            _reward.Build(),
            Ui.Fact("").Out(out deviceNameLabel),
            Advice()));

    /// <summary>Looks for what covers the middle and two corners of the place.</summary>
    private UiBuilder BuildFrame()
    {
        var eyes = new DAPRaycaster();
        var points = new[] { Anchor.Center, new(0.1f, 0.9f), new(0.9f, 0.1f) }.Select(static place =>
        {
            var point = Ui.Box("point").Size(1, 1);
            point.Rectangle.AnchorMin = point.Rectangle.AnchorMax = place;
            return point;
        }).ToArray();
        eyes.raycastPoints = Array.ConvertAll(points, static point => point.Rectangle);
        return Ui.Box("frame").Fill().Children([.. points.Select(static point => (SceneObject?)point)]).With(eyes).With(new DAPRectFrame
        {
            positionReference = dapReference, visibilityReference = dapReference, DAPRaycaster = eyes, slotName = SlotName!, surfaceName = Surface,
        });
    }

    private void Lock(bool isLocked) => surfaceNameInputField?.IsInteractable = !isLocked;

    private void ShowBelow(bool isShown) => belowDapViewButton.Object.SetActive(isShown);
}
