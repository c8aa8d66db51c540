using System.Diagnostics.CodeAnalysis;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Compliance.UI;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>A compliance service without policies. It never shows a dialog, and startup never has to wait for it.</summary>
public sealed class MockComplianceServiceInternal : IComplianceServiceInternal
{
    private readonly Logger _logger = Logger.Factory.Create<MockComplianceServiceInternal>();

    public event EventHandler? OnAllResolved;

    public event EventHandler? OnAgeGateVerified;

    public event Action? OnMandatoryDialogFailed
    {
        add { }
        remove { }
    }

    public bool IsAllResolved => true;

    public bool IsAgeGateVerified => true;

    public bool IsWaitingForPlayer => false;

    public bool IsGameBlocked => false;

    public void SetServiceProvider(ComplianceServiceInternalProvider provider) => _logger.Debug("SetServiceProvider");

    public void Initialize()
    {
        _logger.Debug("Initialize");
        OnAgeGateVerified?.Invoke(this, EventArgs.Empty);
        OnAllResolved?.Invoke(this, EventArgs.Empty);
    }

    public void Run()
    {
    }

    public void RetryMandatoryDialog()
    {
    }

    public ILocalization? GetLocalization() => null;

    public void ShowPrivacySettingsDialog(Action? onDismiss = null)
    {
        _logger.Debug("ShowPrivacySettingsDialog");
        onDismiss?.Invoke();
    }

    public bool CanShowNoticePopup(INoticeViewController viewController) => false;

    public void ShowPolicyChangeNoticePopup(IPolicyChangeNoticeViewController viewController) =>
        _logger.Debug("ShowPolicyChangeNoticePopup");

    public bool TryGetAdapter(Type type, [NotNullWhen(true)] out IComplianceAdapter? adapter)
    {
        adapter = null;
        return false;
    }

    public IComplianceAdapter? GetAdapter(Type type) => null;

    public bool HasAdapter(Type type) => false;

    public bool TryGetAdapter<T>([MaybeNullWhen(false)] out T adapter)
        where T : class, IComplianceAdapter
    {
        adapter = null;
        return false;
    }

    public T? GetAdapter<T>()
        where T : class, IComplianceAdapter => null;

    public bool HasAdapter<T>()
        where T : class, IComplianceAdapter => false;

    public bool IsAdapterDisabled<T>()
        where T : class, IComplianceAdapter => true;

    public bool WhenAllResolved(Action onComplete)
    {
        _logger.Debug("WhenOnAllResolved");
        onComplete?.Invoke();
        return true;
    }

    public bool WhenAgeGateVerified(Action onComplete)
    {
        _logger.Debug("WhenAgeGateVerified");
        onComplete?.Invoke();
        return true;
    }
}
