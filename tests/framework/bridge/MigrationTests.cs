/*
 * Runs the migration from the studio's own player ID to a publisher account against a simulated
 * backend. The constructor puts the app secret, the notifier for Facebook IDs and an experiment
 * that enables the migration in place before a test signs in. Each test then signs in, may
 * announce Facebook IDs through the shared notifier, and starts the migration with StartMigration
 * or Migrate. The results are read from the migrator, the persistent storage, the console and the
 * backend's records.
 */
using System.Text.Json.Nodes;
using Backend;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Qdk;
using Vrelworks.Framework.Services.User;
using Xunit;
using ServiceUtils = Vrelworks.Framework.Core.Services.Utils.ServiceUtils;

namespace Framework.Tests.Bridge;

/// <summary>Tests how a player who is known only to the studio receives an account of the publisher.</summary>
public sealed class MigrationTests : BackendTest
{
    private readonly QIdentityNotifier _notifier = new();

    public MigrationTests()
    {
        ContextBuilder.Create().BeginContext(QIdentityServiceConsts.Context.Name)
            .PutData(QIdentityServiceConsts.Context.KeyVApiAppSecret, "the logins-secret")
            .PutData(QIdentityServiceConsts.Context.KeyBridgeAuthInfo, _notifier);
        // This is the only variant of the experiment, so a player can't be assigned to one that
        // leaves the migration disabled.
        var variant = new { name = "Optimized", variables = new { migration_enabled = "true" }, weight = 1 };
        Backend.Records<object>("experiments").Set("all_vrel_qis_migration", new { variants = new[] { variant } });
    }

    private static QIdentityMigrator Migrator => ((QIdentityService)GetService<IQIdentityService>()).Migrator!;

    private static IPersistencyService Storage => GetService<IPersistencyService>();

    [Fact]
    public void MigrationReplacesTheOldIdPermanently()
    {
        const string oldId = "7";
        // The old ID has to be stored before the sign-in, because the test later expects a change
        // from "7" to the new ID.
        Storage.SetString("quenza_qid", oldId, flush: true);
        var qdkService = SignIn();
        var idChanges = new List<string>();
        GetService<IQidService>().OnChanged += (_, change) => idChanges.Add($"{change.PreviousValue} {change.NewValue}");
        _notifier.SetFacebookId("1001");
        Assert.True(Migrate());

        var newId = $"{qdkService.AccountDetails!.GameAccount!.PlayerId}";
        Assert.Equal(newId, Migrator.GetPersistentQid());
        Assert.Equal(oldId, Migrator.GetPersistentLegacyQid());
        Assert.False(Migrator.ShouldUseLegacyFlow);
        Assert.True(Storage.GetBool("qidentity_user", false));
        Assert.True(Storage.GetBool("qidentity_migration_applied", false));
        // The event may arrive after the migration has reported its success, so the test waits for
        // it before comparing. The list must then hold exactly one entry, such as "7 " followed by
        // the new ID.
        WaitFor(() => idChanges.Count > 0);
        Assert.Equal([$"{oldId} {newId}"], idChanges);
    }

    [Fact]
    public void FailingListenersDoNotStopTheMigration()
    {
        SignIn();
        // Both listeners are attached before the migration starts. Migrate still has to return
        // true, so neither exception may change the reported result.
        Migrator.OnLegacyFlowUsageStateChanged += static (_, _) => throw new InvalidOperationException("The gate is stuck.");
        Migrator.OnMigrationCompleted += static (_, _) => throw new InvalidOperationException("So is the door.");
        _notifier.SetFacebookId("1001");
        Assert.True(Migrate());
    }

    /// <summary>The link allows the player to recover the new account on another device.</summary>
    [Fact]
    public void MigrationLinksTheLastFacebookAccount()
    {
        SignIn();
        // Both IDs are set before StartMigration calls Notify. Only one link may exist afterwards,
        // and it must belong to "1002".
        _notifier.SetFacebookId("1001").SetFacebookId("1002");
        Assert.True(Migrate());
        var loginLinks = Backend.Records<JsonObject>("login links").FindByOwner(GetService<IUserService>().GetUserId());
        Assert.Equal("1002", (string?)Assert.Single(loginLinks)["Id"]);
    }

    [Fact]
    public void APlayerWithoutOtherLoginsGetsANewAccount()
    {
        SignIn();
        StartMigration();
        // IsExecuted stays false for this player, so the test waits for the end of the legacy flow
        // instead of using Migrate.
        WaitFor(() => !Migrator.ShouldUseLegacyFlow);
        Assert.True(Migrator.IsQIdentityUser);

        // There was no login to migrate.
        Assert.False(Migrator.IsExecuted);
    }

    [Theory]
    [InlineData("/get-user-authentications", FaultKind.Refusing)]
    [InlineData("/get-user-authentications", FaultKind.Broken)]
    [InlineData("/save-user-authentication", FaultKind.Refusing)]
    public void AFailedMigrationKeepsTheOldAccount(string failingPath, FaultKind fault)
    {
        SignIn();
        // The fault is added after the sign-in, so that the sign-in can't use up its single
        // occurrence.
        AddFault(fault, failingPath, times: 1);
        _notifier.SetFacebookId("1001");
        StartMigration();
        // The log message marks the end of the failed attempt. Without this wait, the assertions
        // below could pass merely because the migration was still running.
        WaitFor(() => Console.Contains("Cannot continue on Migration."));
        Assert.True(Migrator.ShouldUseLegacyFlow);
        Assert.False(Storage.GetBool("qidentity_user", false));
    }

    private IQdkService SignIn()
    {
        var qdkService = ServiceUtils.LoadDependency<IQdkService, QdkService>();
        WaitFor(qdkService.Login());
        return qdkService;
    }

    private void StartMigration()
    {
        // The Facebook IDs are announced first, so that they are available when MigrateIfEligible
        // decides what to migrate.
        _notifier.Notify();
        Migrator.SetMigrationNeeded(true);
        Migrator.MigrateIfEligible();
    }

    /// <summary>Migrates a player with a Facebook account and returns whether this succeeded.</summary>
    private bool Migrate()
    {
        StartMigration();
        // Null means that no result has arrived yet, which keeps a failed migration (false) apart
        // from an unfinished one. The callback is registered after the start, so the wait relies
        // on being called even if the migration has already ended.
        bool? isMigrated = null;
        Migrator.WhenMigrationCompleted(isSuccessful => isMigrated = isSuccessful);
        WaitFor(() => isMigrated != null);
        return isMigrated!.Value;
    }
}
