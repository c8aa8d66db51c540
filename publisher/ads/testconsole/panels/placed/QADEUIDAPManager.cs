/*
 * Runs a test panel for one ad placement, identified by the panel's slot name and the surface name
 * that a tester types. The buttons call Create, Precache, Show, Hide and Dispose, while the
 * ForShared methods offer the same actions to a caller outside the panel and create a missing
 * placement on demand. The surface name is read from the text field on every use, so the field is
 * locked once a placement is created and is unlocked and cleared by Dispose. In automatic mode a
 * DAPRectFrame placed inside the reference element takes over and the action buttons are disabled.
 * Ad events are matched to the panel by slot and surface before most of them are reported.
 */
using Kit;
using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>The test panel for dynamic ad placements. The placement's icon appears over one of the panel's elements.</summary>
public sealed class QADEUIDAPManager : QADEAdPanel, IQADESharedAdPanel
{
    private const string ButtonBelowClickedMessage = "Button below DAP Ad view clicked";
    private const float ButtonBelowHeight = 92;
    /// <summary>
    /// Passed as both the width and the height limit of the icon in CreateIcon.
    /// </summary>
    private const int NoSizeLimit = -1;

    /// <summary>
    /// The code tolerates a missing field: SurfaceName is then empty, so CheckSurfaceName refuses
    /// to create anything.
    /// </summary>
    public TextField? surfaceNameInputField;

    /// <summary>The UI element over which the ad placement's icon appears.</summary>
    public UiTransform dapReference = null!;
    public Button belowDapViewButton = null!;
    public Label deviceNameLabel = null!;

    /// <summary>
    /// The switch for the automatic mode, which keeps an ad loaded and shows its icon unless other objects cover the icon's area.
    /// </summary>
    public Toggle? automaticModeToggle;
    /// <summary>
    /// Shows the outcome of credit validation: the reward on success, or the error text on failure.
    /// Dispose clears it.
    /// </summary>
    private readonly RewardDisplay _rewardDisplay = new();
    private readonly OrientationMonitor _orientationMonitor;
    /// <summary>
    /// Set when automatic mode starts and destroyed when it ends. Its existence tells
    /// OnAutomaticModeToggled whether there is anything to stop.
    /// </summary>
    private SceneObject? _frame;

    public QADEUIDAPManager() => _orientationMonitor = new OrientationMonitor(this, MoveIcon);

    /// <summary>
    /// Reads the live text, so editing the field would point later calls at another placement and
    /// leave the current one behind.
    /// </summary>
    private string SurfaceName => surfaceNameInputField?.Text ?? "";

    /// <summary>
    /// False for an empty name, a missing ad manager or an unknown placement. Code that has seen
    /// true can therefore use Ads without a null check.
    /// </summary>
    private bool HasPlacement => SurfaceName.Length > 0 && Ads?.IsDAPExists(SlotName, SurfaceName) == true;

    /// <summary>Builds the panel. The ad is not created automatically, because testers must enter the surface name first.</summary>
    public static UiBuilder Build()
    {
        var panel = new QADEUIDAPManager { autoCreate = false };
        return panel.BuildPanel(
            "Placement",
            Ui.TextEntry("Surface", out panel.surfaceNameInputField),
            panel.BuildActionButtons(
                columns: 3, PanelActions.Create, PanelActions.Precache, PanelActions.Show, PanelActions.Hide, PanelActions.Dispose),
            panel.BuildPreview(250),
            Ui.Switch("Run automatically", out panel.automaticModeToggle),
            panel.BuildImpressionButton());
    }

    /// <summary>
    /// Builds a compact panel, so that several panels fit on the screen without scrolling. The ad's icon would not scroll with its panel.
    /// </summary>
    public static UiBuilder BuildSmall(bool isShared)
    {
        var panel = new QADEUIDAPManager { isShared = isShared, autoCreate = false };
        // The compact panel has no automatic-mode switch, so automaticModeToggle stays null and
        // the code that uses it must allow for that.
        return panel.BuildSmallPanel(
            "Placement",
            Ui.TextEntry("Surface", out panel.surfaceNameInputField),
            panel.BuildActionButtons(
                columns: 5, PanelActions.Create, PanelActions.Precache, PanelActions.Show, PanelActions.Hide, PanelActions.Dispose),
            panel.BuildPreview(150));
    }

    public override void Create()
    {
        if (!CheckSurfaceName())
        {
            return;
        }

        if (HasPlacement)
        {
            AdLogger.Info("dap exists, disposing");
            // The name must be copied before Dispose. Otherwise CreateIcon would read the cleared
            // field and use an empty surface name.
            var surfaceName = SurfaceName;
            Dispose();

            // Dispose has cleared the text field.
            surfaceNameInputField!.Text = surfaceName;
        }
        else
        {
            AdLogger.Info("dap doesn't exists");
        }

        CreateIcon();
        SetButtonInteractable(PanelActions.Precache | PanelActions.Show);
    }

    public override void Precache()
    {
        // Unlike the shared variant, this does not create a missing placement; Create has to come
        // first.
        if (CheckSurfaceName() && HasPlacement)
        {
            Ads!.PrecacheDAP(SlotName, SurfaceName);
            SetSurfaceNameLocked(true);
            SetButtonInteractable(PanelActions.Show | PanelActions.Dispose);
        }
    }

    public override void Show()
    {
        if (HasPlacement)
        {
            ShowIcon();
            SetButtonBelowVisible(true);
            // Show stays enabled while the icon is visible, so a tester can press it again after
            // scrolling to move the icon back over its element.
            SetButtonInteractable(PanelActions.Show | PanelActions.Hide | PanelActions.Dispose);
        }
    }

    public override void Hide()
    {
        if (HasPlacement)
        {
            Ads!.HideDAPIcon(SlotName, SurfaceName);
            SetButtonBelowVisible(false);
            SetButtonInteractable(PanelActions.Show | PanelActions.Dispose);
        }
    }

    public override void Dispose()
    {
        // Stops the callback first, so a rotation no longer repositions an icon that is about to
        // go.
        _orientationMonitor.Stop();
        if (HasPlacement)
        {
            // The placement must be destroyed before the text field is cleared below, because both
            // HasPlacement and this call take the surface name from that field.
            Ads!.DestroyDAP(SlotName, SurfaceName);
            LogLeakedAds();
        }

        SetButtonInteractable(PanelActions.Create);
        SetSurfaceNameLocked(false);
        surfaceNameInputField?.Text = "";
        _rewardDisplay.Clear();
        SetButtonBelowVisible(false);
    }

    public void ButtonBelowClicked()
    {
        AdLogger.Info(ButtonBelowClickedMessage);
        ShowMessage(ButtonBelowClickedMessage);
    }

    public void CreateForShared()
    {
        // Keeps an existing placement, whereas Create destroys and replaces it. The action buttons
        // are left as they are.
        if (CheckSurfaceName() && !HasPlacement)
        {
            CreateIcon();
        }
    }

    public void PrecacheForShared()
    {
        CreateForShared();
        // Checked again because CreateForShared creates nothing if the surface name is empty or
        // there is no ad manager.
        if (HasPlacement)
        {
            Ads!.PrecacheDAP(SlotName, SurfaceName);
        }
    }

    public void ShowForShared()
    {
        CreateForShared();
        if (HasPlacement)
        {
            ShowIcon();
        }
    }

    public void HideForShared() => Hide();

    /// <summary>
    /// This also clears the surface name, so a new one must be entered before the other shared
    /// calls work again.
    /// </summary>
    public void DisposeForShared() => Dispose();

    /// <summary>
    /// Starts or stops the automatic mode, which keeps an ad loaded and shows its icon unless other objects cover the icon's area.
    /// </summary>
    public void OnAutomaticModeToggled(bool isOn)
    {
        if (isOn && !CheckSurfaceName())
        {
            // Puts the switch back to off. If that raises the event again, the nested call finds
            // no frame and does nothing.
            automaticModeToggle!.IsOn = false;
        }
        else if (isOn)
        {
            // The frame copies the surface name as it is built, which is why the field is locked
            // right after. Disabling the buttons keeps manual actions from interfering with the
            // automatic ones.
            _frame = BuildFrame().AddToScene(dapReference.Object);
            SetSurfaceNameLocked(true);
            SetButtonInteractable(PanelActions.None);
        }
        else if (_frame.Exists())
        {
            // The frame goes first, so that it is no longer working with the placement when
            // Dispose destroys it. An off signal without a frame leaves a manually created
            // placement alone.
            _frame.Destroy();
            Dispose();
        }
    }

    protected override void OnCreated()
    {
        automaticModeToggle?.Changed += OnAutomaticModeToggled;
        deviceNameLabel.Text = $"Device Name: <{QADEUIBannerManager.GetPhoneModel()}>";
        if (surfaceNameInputField == null)
        {
            AdLogger.Error("surfaceNameInputField is not assigned. Surface name input field is required for DAP creation");
        }

        SetButtonBelowVisible(false);
    }

    protected override void OnDisabled()
    {
        // Turning the switch off lets its Changed handler remove the frame and dispose of the
        // placement before the base class does its own work.
        automaticModeToggle?.IsOn = false;
        base.OnDisabled();
    }

    protected override string? GetSlotName(object? ad) => (ad as DynamicAdPlacement)?.SlotName;

    protected override void SubscribeToEvents(QADEManager ads)
    {
        // The second argument is the name of the event in the log.
        SubscribeAndReport(ads.OnDAPIconLoaded, "HandleDAPIconLoaded", static _ => "DAP Icon loaded.");
        SubscribeAndReport(ads.OnDAPIconDisplayed, "HandleDAPIconDisplayed", static args => $"DAP Icon displayed at {args.SurfaceName}.");
        SubscribeAndReport(
            ads.OnDAPIconClicked,
            "HandleOnDAPIconClicked",
            static args => $"DAP Icon clicked at {args.SurfaceName}.",
            isForAutomatedTests: true);
        SubscribeAndReport(
            ads.OnDAPIconFailedToDisplay,
            "HandleDAPIconFailedToDisplay",
            static args => $"DAP Icon failed to display at {args.SurfaceName}.",
            isForAutomatedTests: true);
        SubscribeAndReport(
            ads.OnDAPFailedMemoryThreshold,
            "HandleDAPFailedMemoryThreshold",
            static args => $"DAP failed to display at {args.SurfaceName}.: low memory at {args.Stage}");
        SubscribeAndReport(
            ads.OnFullScreenAdDisplayed, "HandleFullScreenAdDisplayed", static args => $"FullScreen Ad displayed at {args.SurfaceName}");
        SubscribeAndReport(
            ads.OnFullScreenAdClicked, "HandleFullScreenAdClicked", static args => $"FullScreen Ad clicked at {args.SurfaceName}");
        SubscribeAndReport(
            ads.OnFullScreenAdFailedToDisplay,
            "HandleFullScreenAdFailedToDisplay",
            static args => $"FullScreen Ad Failed to display at {args.SurfaceName}");
        SubscribeAndReport(
            ads.OnFullScreenAdFailedToLoad,
            "HandleFullScreenAdFailedToLoad",
            static args => $"FullScreen Ad failed to load at {args.SurfaceName}");
        SubscribeAndReport(
            ads.OnFullScreenAdDismissed, "HandleFullScreenAdDismissed", static args => $"FullScreen Ad dismissed at {args.SurfaceName}");
        Subscribe(ads.OnFullScreenAdLoaded, static (_, args) =>
        {
            var message = $"FullScreen Ad loaded at {args.SurfaceName} onLoadedDetails {args.LoadedAdDetails?.ToString() ?? "NULL"} "
                + $"DAP Ad is of type Rewarded: {(args.IsRewardedAd ? "Yes" : "No")}";
            AdLogger.Info(message);
            ShowMessage(message, isForAutomatedTests: true);
        });
        Subscribe(ads.OnCreditValidationSuccess, HandleCreditValidationSuccess);
        Subscribe(ads.OnCreditValidationFailure, HandleCreditValidationFailure);
    }

    /// <summary>
    /// Subscribes to an ad event. Whenever the event is raised for this panel's slot and surface, writes it to the log and displays it.
    /// </summary>
    /// <remarks>One slot can have icons on several surfaces.</remarks>
    private void SubscribeAndReport(
        AdEvent<object?, DAPEventArgs> adEvent, string logName, Func<DAPEventArgs, string> describeEvent, bool isForAutomatedTests = false) =>
        Subscribe(adEvent, (ad, args) =>
        {
            // Both the slot and the surface must match, and the surface is compared as it is when
            // the event arrives, not when the panel subscribed. The description is built twice, so
            // describeEvent must have no side effects.
            if (IsOwnAd(ad) && (ad as DynamicAdPlacement)?.SurfaceName == SurfaceName)
            {
                Log(logName, describeEvent(args));
                ShowMessage(describeEvent(args), isForAutomatedTests);
            }
        });

    private void HandleCreditValidationSuccess(CreditSuccessEventArgs credit)
    {
        if (credit.SurfaceName == SurfaceName)
        {
            // Must run before the log and the message below, which read the current reward from
            // this display.
            _rewardDisplay.Show(credit);
            AdLogger.Info($"QADEUIDAPManager HandleCreditValidationSuccess current reward: {_rewardDisplay.currentReward}");
            ShowMessage(
                $"Credit Validation adSlot {credit.SlotName} for surface {credit.SurfaceName} Success: {_rewardDisplay.currentRewardLabel}",
                isForAutomatedTests: true);
        }
    }

    private void HandleCreditValidationFailure(CreditFailureEventArgs credit)
    {
        if (credit.SurfaceName != SurfaceName)
        {
            return;
        }

        AdLogger.Info($"QADEUIDAPManager QADEUIDAPManager failed with error[{credit.ErrorCode},{credit.ErrorMessage}");
        var errorText = $"{credit.ErrorCode} - {credit.ErrorMessage}";
        // The error takes the place of the reward in the same label.
        _rewardDisplay.rewardLabel.Text = errorText;
        ShowMessage(
            $"Credit Validation adSlot {credit.SlotName} for surface {credit.SurfaceName} Failed: {errorText}", isForAutomatedTests: true);
    }

    /// <summary>Returns whether the tester has entered a surface name, and shows a message if not.</summary>
    private bool CheckSurfaceName()
    {
        if (SurfaceName.Length > 0)
        {
            return true;
        }

        ShowMessage("Surface name is null or empty.");
        return false;
    }

    private void CreateIcon()
    {
        Ads?.CreateDAPIcon(SlotName, SurfaceName, NoSizeLimit, NoSizeLimit);
        // The position is set as soon as the placement exists. Nothing is displayed yet; that is
        // left to ShowIcon.
        Ads?.SetDAPIconPosition(SlotName, SurfaceName, dapReference);
        SetSurfaceNameLocked(true);
        _orientationMonitor.Start();
    }

    /// <summary>Moves the icon after the device has been rotated, because the UI element below the icon has moved.</summary>
    private void MoveIcon()
    {
        Ads?.SetDAPIconPosition(SlotName, SurfaceName, dapReference);
        // A hidden icon is only repositioned. Show enables Hide, so an enabled Hide button means
        // that the icon was on display and has to be shown again at its new place.
        if (IsActionEnabled(PanelActions.Hide))
        {
            Show();
        }
    }

    /// <summary>
    /// Shows the icon over the UI element. Updates the icon's position first, because the element may have been scrolled.
    /// </summary>
    private void ShowIcon()
    {
        // The null-forgiving access relies on the callers, which check HasPlacement first.
        Ads!.SetDAPIconPosition(SlotName, SurfaceName, dapReference);
        Ads.ShowDAPIcon(SlotName, SurfaceName);
    }

    /// <summary>
    /// Both panel variants use this, since it creates the reference element, the button and the
    /// label that OnCreated and CreateIcon need. The box holds the square, a gap of 8 and the
    /// button: a preview of 250 gives a height of 250 + 8 + 92 = 350, and one of 150 gives 250.
    /// </summary>
    private UiBuilder BuildPreview(float previewSize) => Ui.Box("stage", Styles.RecessedPanel).FillWidth().Row(gap: 30).Children(
        Ui.Box("place").Size(previewSize, previewSize + 8 + ButtonBelowHeight).Children(
            Ui.Box("reference", Styles.Stage).Size(previewSize, previewSize).Top().StoreIn(out dapReference),
            Ui.ActionButton("Below", Styles.Cream, ButtonBelowClicked).Size(previewSize, ButtonBelowHeight).Bottom()
                .StoreIn(out belowDapViewButton)),
        Ui.Column(gap: 14).Grow().Children(
            _rewardDisplay.Build(),
            Ui.InfoText("").StoreIn(out deviceNameLabel),
            BuildAdviceLine()));

    /// <summary>
    /// Builds the object that shows and hides the ad's icon in automatic mode. The icon is hidden if other objects cover its centre or one
    /// of two corners.
    /// </summary>
    private UiBuilder BuildFrame()
    {
        var raycaster = new DAPRaycaster();
        // Anchors are fractions of the frame, which fills the reference element. In a square of
        // 250, the two corner points lie at (25, 225) and (225, 25), a tenth of the side in from
        // opposite corners.
        var anchors = new[] { Anchor.Center, new(0.1f, 0.9f), new(0.9f, 0.1f) };
        // ConvertAll builds the boxes at once. A lazy query would run again for each use below,
        // and the raycaster would then test different boxes from those placed in the frame.
        var points = Array.ConvertAll(anchors, static anchor =>
        {
            var point = Ui.Box("point").Size(1, 1);
            // Equal minimum and maximum anchors pin the box to one point, so it keeps its size of
            // 1 by 1 instead of stretching with the frame.
            point.UiTransform.AnchorMin = anchor;
            point.UiTransform.AnchorMax = anchor;
            return point;
        });
        raycaster.raycastPoints = Array.ConvertAll(points, static point => point.UiTransform);

        var frame = new DAPRectFrame
        {
            positionReference = dapReference,
            visibilityReference = dapReference,
            DAPRaycaster = raycaster,
            slotName = SlotName!,
            surfaceName = SurfaceName,
        };
        return Ui.Box("frame").Fill().Children([.. points.Select(static point => (SceneObject?)point)]).With(raycaster).With(frame);
    }

    private void SetSurfaceNameLocked(bool isLocked) => surfaceNameInputField?.IsInteractable = !isLocked;

    private void SetButtonBelowVisible(bool isVisible) => belowDapViewButton.Object.SetActive(isVisible);
}
