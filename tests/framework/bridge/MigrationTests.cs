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
        Backend.Records<object>("experiments").Set(
            "all_vrel_qis_migration", new { variants = new[] { new { name = "Optimized", variables = new { migration_enabled = "true" }, weight = 1 } } });
    }

    private static QIdentityMigrator Migrator => ((QIdentityService)GetService<IQIdentityService>()).Migrator!;

    private static IPersistencyService Storage => GetService<IPersistencyService>();

    [Fact]
    public void MigrationReplacesTheOldIdPermanently()
    {
        Storage.SetString("quenza_qid", "7", flush: true);
        var qdk = ServiceUtils.LoadDependency<IQdkService, QdkService>();
        WaitFor(qdk.Login());
        var changes = new List<string>();
        GetService<IQidService>().OnChanged += (_, change) => changes.Add($"{change.PreviousValue} {change.NewValue}");
        _notifier.SetFacebookId("1001").SetFacebookId("1002");
        Migrator.OnLegacyFlowUsageStateChanged += static (_, _) => throw new InvalidOperationException("The gate is stuck.");
        Migrator.OnMigrationCompleted += static (_, _) => throw new InvalidOperationException("So is the door.");
        Assert.True(Migrate());

        var player = $"{qdk.AccountDetails!.GameAccount!.PlayerId}";
        Assert.Equal(player, Migrator.GetPersistentQid());
        Assert.Equal("7", Migrator.GetPersistentLegacyQid());
        Assert.False(Migrator.ShouldUseLegacyFlow);
        Assert.True(Storage.GetBool("qidentity_user", false));
        Assert.True(Storage.GetBool("qidentity_migration_applied", false));
        WaitFor(() => changes.Count > 0);
        Assert.Equal([$"7 {player}"], changes);
        var links = Backend.Records<System.Text.Json.Nodes.JsonObject>("login links").FindByOwner(GetService<IUserService>().GetUserId());
        Assert.Equal("1002", (string?)Assert.Single(links)["Id"]);
    }

    [Fact]
    public void APlayerWithoutOtherLoginsGetsANewAccount()
    {
        WaitFor(ServiceUtils.LoadDependency<IQdkService, QdkService>().Login());
        _notifier.Notify();
        Migrator.SetMigrationNeeded(true);
        Migrator.MigrateIfEligible();
        WaitFor(() => !Migrator.ShouldUseLegacyFlow);
        Assert.True(Migrator.IsQIdentityUser);
        Assert.False(Migrator.IsExecuted);
    }

    [Theory]
    [InlineData("/get-user-authentications", FaultKind.Refusing)]
    [InlineData("/get-user-authentications", FaultKind.Broken)]
    [InlineData("/save-user-authentication", FaultKind.Refusing)]
    public void AFailedMigrationKeepsTheOldAccount(string path, FaultKind fault)
    {
        WaitFor(ServiceUtils.LoadDependency<IQdkService, QdkService>().Login());
        AddFault(fault, path, 1);
        _notifier.SetFacebookId("1001").Notify();
        Migrator.SetMigrationNeeded(true);
        Migrator.MigrateIfEligible();
        WaitFor(() => Console.Contains("Cannot continue on Migration."));
        Assert.True(Migrator.ShouldUseLegacyFlow);
        Assert.False(Storage.GetBool("qidentity_user", false));
    }

    private bool Migrate()
    {
        bool? result = null;
        _notifier.Notify();
        Migrator.SetMigrationNeeded(true);
        Migrator.MigrateIfEligible();
        Migrator.WhenMigrationCompleted(isMigrated => result = isMigrated);
        WaitFor(() => result != null);
        return result!.Value;
    }
}
