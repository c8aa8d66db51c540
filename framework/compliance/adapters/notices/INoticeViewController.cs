using Vrelworks.Framework.Services.Compliance.UI;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>A notice that a game wants shown, and how it looks.</summary>
public interface INoticeViewController
{
    event EventHandler? OnDismissed;

    event EventHandler? OnShown;

    bool IsShowing { get; }

    void Initialize(ILocalization localization);

    void Show(IComplianceService service);

    void Close(IComplianceService service);

    /// <summary>One part of the notice; null for one that it does not have.</summary>
    string? GetLocalization<TKey>(TKey key)
        where TKey : struct, Enum;
}

/// <summary>A notice that matters for a while only.</summary>
public interface INoticeViewControllerDateRanged
{
    DateTime? GetEffectivenessDateFrom();

    DateTime? GetEffectivenessDateTo();
}

/// <summary>A notice that is shown once.</summary>
public interface INoticeViewControllerPersistent
{
    /// <summary>The key under which is kept that it was shown.</summary>
    string GetShownPersistencyKey();

    /// <summary>The key under which is kept when it was closed.</summary>
    string GetShownTimestampPersistencyKey();
}

/// <summary>A notice that is shown among the dialogs of the compliance service.</summary>
public interface IInternalNoticeViewAdapter
{
    void SetDialogManager(IDialogManager dialogManager);
}

/// <summary>Tells of changed terms or policies.</summary>
public interface IPolicyChangeNoticeViewController : INoticeViewController, INoticeViewControllerDateRanged, INoticeViewControllerPersistent
{
    event EventHandler? OnPolicyLinkRequested;

    string GetPolicyUrl();
}

/// <summary>Tells that the service is going to end.</summary>
public interface ISunsetNoticeViewController : INoticeViewController
{
    event EventHandler? OnLearnMoreLinkRequested;

    string GetLearnMoreLink();

    /// <summary>When nobody can play any more.</summary>
    DateTime GetPhase2StartDate();
}
