using Nexo;
using Quenza.Authentication;
using Quenza.Qdk.Services.Pallix;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.User;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>
/// Migrates players who have only a studio ID to an account of the publisher's identity service. If the migration fails, the player keeps
/// their old ID. Must be called on the main thread.
/// </summary>
public partial class QIdentityMigrator
{
    private const string QIdentityUserKey = "qidentity_user";
    private const string ExecutedKey = "qidentity_migration_executed";
    private const string AppliedKey = "qidentity_migration_applied";
    private const string LegacyQidKey = "qidentity_legacy_qid";
    private const string PendingQidKey = "qidentity_pending_migrated_qid";

    private readonly Logger _logger = Logger.Factory.Create<QIdentityMigrator>();
    private readonly IQdkService _qdkService;
    private readonly IPersistencyService _persistencyService;
    private readonly IUserService _userService;
    private readonly QIdentityMigrationApiInternal _api;
    private readonly QIdentityMigrationPallix _migrationExperiment = new();
    private QIdentityNotifier? _notifier;
    private bool? _migrationResult;

    public QIdentityMigrator(
        string sharedSecret,
        PallixEnvironment pallixEnvironment,
        IQdkService qdkService,
        IPersistencyService persistencyService,
        IUserService userService,
        Settings context)
    {
        _qdkService = qdkService ?? throw new ArgumentNullException(nameof(qdkService));
        _persistencyService = persistencyService ?? throw new ArgumentNullException(nameof(persistencyService));
        _userService = userService ?? throw new ArgumentNullException(nameof(userService));
        _api = new QIdentityMigrationApiInternal(sharedSecret);
        _migrationExperiment.SetPallixEnvironment(pallixEnvironment);
        _migrationExperiment.SetQdkService(qdkService);
        _migrationExperiment.SetPersistencyService(persistencyService);
        _migrationExperiment.SetContext(context);
    }

    public event EventHandler? OnLegacyFlowUsageStateChanged;

    public event EventHandler<bool>? OnMigrationCompleted;

    /// <summary>Whether the player's ID has been replaced with the ID of the new account.</summary>
    public bool IsApplied { get; private set; }

    /// <summary>Whether the new account has been created. The player's ID may not have been replaced yet.</summary>
    public bool IsExecuted { get; private set; }

    public bool IsMigrationNeeded { get; private set; }

    public bool ShouldUseLegacyFlow { get; private set; }

    public bool IsQIdentityUser { get; private set; }

    public bool ShouldApply => IsExecuted && !IsApplied;

    public bool IsMigrationEnabled => _migrationExperiment.MigrationConfig?.MigrationEnabled == true;

    /// <summary>The new account, or null if none has been created in this run.</summary>
    public AccountDetails? AccountDetails { get; private set; }

    /// <summary>Reads how far an earlier migration of the player's account has progressed.</summary>
    public void Initialize()
    {
        IsApplied = _persistencyService.GetBool(AppliedKey, false);
        IsExecuted = _persistencyService.GetBool(ExecutedKey, false);
        IsQIdentityUser = _persistencyService.GetBool(QIdentityUserKey, false);
        if (IsQIdentityUser)
        {
            _logger.Debug("User is a QIdentity user.");
        }
        else
        {
            _logger.Warn("No QIS implementation wanted for this build.");

            // The player has not been migrated to the identity service yet.
            ShouldUseLegacyFlow = true;
        }
    }

    public void SetNotifier(QIdentityNotifier? notifier) => _notifier = notifier;

    public void SetMigrationNeeded(bool value) => IsMigrationNeeded = value;

    public string? GetPersistentQid() => _persistencyService.GetString(QidConstants.PersistencyQidKey, null);

    public string? GetPersistentLegacyQid() => _persistencyService.GetString(LegacyQidKey, null);

    /// <summary>
    /// Runs an action at the end of the migration, and passes true if the migration succeeded. The action never runs if the migration does
    /// not start. Returns whether the action has already run.
    /// </summary>
    public bool WhenMigrationCompleted(Action<bool>? onMigrated)
    {
        if (_migrationResult is { } hasSucceeded)
        {
            onMigrated?.Invoke(hasSucceeded);
            return true;
        }

        OnMigrationCompleted += HandleMigrationCompleted;
        return false;

        void HandleMigrationCompleted(object? sender, bool isMigrated)
        {
            OnMigrationCompleted -= HandleMigrationCompleted;
            onMigrated?.Invoke(isMigrated);
        }
    }

    /// <summary>Makes the player always sign in through the identity service from now on. Does not migrate an older ID.</summary>
    public void MarkAsQIdentityUser()
    {
        SaveFlag(QIdentityUserKey);
        IsQIdentityUser = true;
        IsMigrationNeeded = false;
        if (ShouldUseLegacyFlow)
        {
            ShouldUseLegacyFlow = false;
            SafeInvoker.Raise(OnLegacyFlowUsageStateChanged, this);
        }
    }

    private void SaveFlag(string key) => _persistencyService.SetBool(key, true, flush: true);

    private void RaiseMigrationCompleted(bool isMigrated)
    {
        _migrationResult = isMigrated;
        SafeInvoker.Raise(OnMigrationCompleted, this, isMigrated);
    }
}
