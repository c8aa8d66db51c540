using Nexo;
using Vrelworks.Framework.Core.Caching;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Persistence.Adapters;
using Vrelworks.Framework.Services.User;
using Xunit;

namespace Framework.Tests;

/// <summary>Tests the player's ID, which is stored in the preferences and in the cache.</summary>
public sealed class UserServiceTests : IDisposable
{
    private const string StorageKey = "userService_UserId";
    private const string IdPattern = "^[0-9a-f]{32}$";
    private readonly HeadlessHost _host = new();

    public void Dispose() => _host.Dispose();

    [Fact]
    public void OnlyTheFirstStartIsTheFirstInstallation()
    {
        Assert.True(StartService().IsFirstInstall());
        Assert.False(StartService().IsFirstInstall());
    }

    [Fact]
    public void TheIdSurvivesTheLossOfThePreferences()
    {
        var id = StartService().GetUserId();
        Assert.Matches(IdPattern, id);

        // The cache deletes other files after three days.
        _host.Now = DateTimeOffset.UtcNow + TimeSpan.FromDays(4);
        Cache.RunGarbageCollector(force: true);
        Preferences.DeleteAll();
        var service = StartService();
        Assert.Equal(id, service.GetUserId());
        Assert.False(service.IsFirstInstall());
    }

    [Fact]
    public void TheIdSurvivesTheLossOfEitherCopy()
    {
        var service = StartService();
        var id = service.GetUserId();

        // Delete removes only the copy in the cache. The next start restores it from the preferences.
        service.Delete();
        Assert.Equal(id, StartService().GetUserId());

        // The next start restores the copy in the preferences from the cache.
        Preferences.Delete(StorageKey);
        Assert.Equal(id, StartService().GetUserId());

        // An unreadable copy counts as lost.
        DamageCopyInCache();
        Assert.Equal(id, StartService().GetUserId());
    }

    [Fact]
    public void ANewIdIsCreatedIfBothCopiesAreLost()
    {
        var id = StartService().GetUserId();
        DamageCopyInCache();
        Preferences.Delete(StorageKey);

        var newId = StartService().GetUserId();
        Assert.Matches(IdPattern, newId);
        Assert.NotEqual(id, newId);
    }

    /// <summary>The game may request the ID before the service has started.</summary>
    [Fact]
    public void AnEarlyIdIsReplacedByTheStoredOne()
    {
        var id = StartService().GetUserId();
        Preferences.DeleteAll();
        var service = new UserService();
        Assert.NotEqual(id, service.GetUserId());
        Assert.Equal(id, StartService(service).GetUserId());
    }

    /// <summary>A file at the path of the cache folder prevents its creation.</summary>
    [Fact]
    public void TheIdIsStoredEvenIfTheCacheFails()
    {
        File.WriteAllText(Path.Combine(_host.DataFolder, "VCache"), "This is not a folder.");
        var id = StartService().GetUserId();
        Assert.Equal(id, Preferences.GetText(StorageKey));
        Assert.Equal(id, StartService().GetUserId());
        Assert.True(ServiceLocator.Instance.HasService<IUserService>());
    }

    /// <summary>An error has given the same ID to several players in the past.</summary>
    [Fact]
    public void AKnownDuplicateIdIsReplaced()
    {
        var duplicateId = UserServiceConsts.KnownDuplicateUserIdMap.First();
        Preferences.SetText(StorageKey, duplicateId);
        var service = StartService();
        Assert.NotEqual(duplicateId, service.GetUserId());
        Assert.Equal(service.GetUserId(), Preferences.GetText(StorageKey));
        Assert.False(service.IsFirstInstall());
    }

    private static void DamageCopyInCache() => Cache.File(StorageKey, CacheOptions.Permanent).WriteAllText("\0\0\0");

    /// <summary>Starts the given service, or a new one if it is null, as if the game had just restarted.</summary>
    private static UserService StartService(UserService? service = null)
    {
        service ??= new UserService();
        ServiceLocator.Instance.Destroy();
        ServiceLocator.Instance.LoadServices(new()
        {
            [typeof(IPersistencyService)] = new PersistencyService([new PlayerPrefsAdapter()]),
            [typeof(IUserService)] = service,
        });
        return service;
    }
}
