/*
 * Builds a compliance service in which one chosen part misbehaves, while the framework's own
 * classes do the rest. The video notice fault is copied into the adapter when that is created, so
 * it must be set before the service asks for the adapter. The dialog switch is read again at each
 * text lookup, so a test can change it while the service runs. Deliberate failures are
 * InvalidOperationExceptions that share one message.
 */
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Compliance.UI;

namespace Framework.Tests.Compliance;

/// <summary>The ways in which the video notice can fail.</summary>
public enum VideoNoticeFault
{
    None,
    InitializationThrows,
    /// <summary>
    /// Initialize returns normally but does not call DoCompleteInitialization, so a caller that
    /// waits for the result needs its own time limit.
    /// </summary>
    InitializationNeverEnds,
    /// <summary>
    /// Also makes ShouldInteractOnBoot return true, so that the notice asks for the dialog whose
    /// creation then fails.
    /// </summary>
    DialogThrows,
    /// <summary>
    /// Needs two steps: WhenResolved first resolves the adapter, then ShouldSynchronize throws.
    /// </summary>
    SynchronizationThrows,
    NeverResolves,
}

/// <summary>Creates a compliance service whose video notice or dialogs fail.</summary>
internal sealed class FaultyComplianceFactory : ComplianceFactoryProvider
{
    public VideoNoticeFault VideoNoticeFault { get; set; }

    public bool AreDialogsBroken { get; set; }

    public override IVPPAAdapter CreateVPPAAdapter() =>
        VideoNoticeFault == VideoNoticeFault.None ? base.CreateVPPAAdapter() : new FaultyVideoNotice(VideoNoticeFault);

    /// <summary>
    /// Wraps the texts even while the dialogs work, because the switch may be set after this call.
    /// Passing the factory itself, not the current value, keeps the switch live.
    /// </summary>
    public override ILocalization CreateLocalization(ComplianceServiceInternalProvider serviceProvider, IPlatformLayer platformLayer) =>
        new FaultyLocalization(this, serviceProvider, platformLayer);

    /// <summary>Throws an exception for every text while <see cref="AreDialogsBroken"/> is set, so no dialog can be created.</summary>
    private sealed class FaultyLocalization(
        FaultyComplianceFactory factory, ComplianceServiceInternalProvider provider, IPlatformLayer platformLayer) : ILocalization
    {
        /// <summary>
        /// The real texts, to which each member forwards. Language changes and view registrations
        /// therefore keep working while GetDefault throws.
        /// </summary>
        private readonly Localization _texts = new(provider, platformLayer);

        public LocalizationNames Default => _texts.Default;

        public LocalizationNames? Current => _texts.Current;

        public bool IsCurrentNonLatinAlphabet => _texts.IsCurrentNonLatinAlphabet;

        public void Initialize(ILocalizationNotifier? notifier) => _texts.Initialize(notifier);

        public void Switch(LocalizationNames name) => _texts.Switch(name);

        public bool TrySwitch(LocalizationNames name) => _texts.TrySwitch(name);

        /// <summary>
        /// The switch is checked before the key, so even a valid key fails while it is set.
        /// </summary>
        public string GetDefault(string key, params ReadOnlySpan<object?> args) =>
            factory.AreDialogsBroken ? throw new InvalidOperationException("The barn door is stuck.") : _texts.GetDefault(key, args);

        public LocalizationTextBuilder GetBuilder(string key) => _texts.GetBuilder(key);

        public void RegisterLocalizationView(ILocalizationView view) => _texts.RegisterLocalizationView(view);

        public void UnregisterLocalizationView(ILocalizationView view) => _texts.UnregisterLocalizationView(view);

        public void NotifyLocalizationViews() => _texts.NotifyLocalizationViews();

        public LocalizationNames[] GetAllLocalizations() => _texts.GetAllLocalizations();

        public void Extend(LocalizationNames name, IReadOnlyCollection<KeyValuePair<string, string>> values) => _texts.Extend(name, values);
    }

    private sealed class FaultyVideoNotice(VideoNoticeFault fault) : InteractiveComplianceAdapterAbstract, IVPPAAdapter
    {
        public bool IsAccepted => false;

        public bool IsApplicable => false;

        public bool WasApplicable => false;

        public override void Initialize(Action<bool>? onComplete)
        {
            // Throws before completion is reported, so the caller gets an exception instead of a
            // callback.
            ThrowIf(VideoNoticeFault.InitializationThrows);
            if (fault != VideoNoticeFault.InitializationNeverEnds)
            {
                DoCompleteInitialization(isSuccess: true, onComplete);
            }
        }

        public override bool ShouldInteractOnBoot() => fault == VideoNoticeFault.DialogThrows;

        public override void OnPostDependenciesResolve() => DoResolve();

        /// <summary>
        /// With other faults this does nothing: no dialog is queued and onDismiss is not called.
        /// </summary>
        public override void EnqueueDialog(IDialogManager dialogManager, Action? onDismiss) => ThrowIf(VideoNoticeFault.DialogThrows);

        public override bool WhenResolved(Action onComplete)
        {
            // Only a resolved adapter is synchronised.
            if (fault == VideoNoticeFault.SynchronizationThrows)
            {
                // Must come before the base call, so that the adapter is already resolved when
                // onComplete is handed over.
                DoResolve();
            }

            return base.WhenResolved(onComplete);
        }

        public override bool ShouldSynchronize()
        {
            ThrowIf(VideoNoticeFault.SynchronizationThrows);
            return false;
        }

        /// <summary>
        /// Answers within the call itself; onFailed is not used.
        /// </summary>
        public void CheckIfApplicable(Action<bool> onComplete, Action onFailed) => onComplete(false);

        private void ThrowIf(VideoNoticeFault possibleFault)
        {
            if (fault == possibleFault)
            {
                throw new InvalidOperationException("The barn door is stuck.");
            }
        }
    }
}
