using Nexo;
using Vrelworks.Framework.Core.Caching;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Persistence.Adapters;
using Vrelworks.Framework.Services.User;
using Xunit;

namespace Framework.Tests;

public sealed class UserServiceTests : IDisposable
{
    private const string StorageKey = "userService_UserId";
    private readonly HeadlessHost _host = new();

    public void Dispose() => _host.Dispose();

    [Fact]
    public void TheIdSurvivesTheLossOfOneCopy()
    {
        var first = StartService();
        var id = first.GetUserId();
        Assert.Matches("^[0-9a-f]{32}$", id);
        Assert.True(first.IsFirstInstall());

        // Without the preferences, the ID is read from the cache.
        _host.Now = DateTimeOffset.UtcNow + TimeSpan.FromDays(4);
        Cache.RunGarbageCollector(force: true);
        Preferences.DeleteAll();
        var second = StartService();
        Assert.Equal(id, second.GetUserId());
        Assert.False(second.IsFirstInstall());

        // Delete removes the copy in the cache. The next start restores it from the preferences.
        second.Delete();
        Assert.Equal(id, StartService().GetUserId());
        Preferences.Delete(StorageKey);
        Assert.Equal(id, StartService().GetUserId());

        // A damaged copy in the cache is ignored.
        Cache.File(StorageKey, CacheOptions.Permanent).WriteAllText("\0\0\0");
        Assert.Equal(id, StartService().GetUserId());
    }

    [Fact]
    public void ANewIdIsCreatedIfBothCopiesAreLost()
    {
        var id = StartService().GetUserId();
        Cache.File(StorageKey, CacheOptions.Permanent).WriteAllText("\0\0\0");
        Preferences.Delete(StorageKey);

        var newId = StartService().GetUserId();
        Assert.Matches("^[0-9a-f]{32}$", newId);
        Assert.NotEqual(id, newId);
    }

    [Fact]
    public void AnEarlyIdIsReplacedByTheStoredOne()
    {
        var id = StartService().GetUserId();
        Preferences.DeleteAll();
        var early = new UserService();
        Assert.NotEqual(id, early.GetUserId());
        Assert.Equal(id, StartService(early).GetUserId());
    }

    [Fact]
    public void TheIdIsStoredEvenIfTheCacheFails()
    {
        File.WriteAllText(Path.Combine(_host.DataFolder, "VCache"), "in the place of the folder");
        var id = StartService().GetUserId();
        Assert.Equal(id, Preferences.GetText(StorageKey));
        Assert.Equal(id, StartService().GetUserId());
        Assert.True(ServiceLocator.Instance.HasService<IUserService>());
    }

    [Fact]
    public void AKnownDuplicateIdIsReplaced()
    {
        var duplicate = UserServiceConsts.KnownDuplicateUserIdMap.First();
        Preferences.SetText(StorageKey, duplicate);
        var service = StartService();
        Assert.NotEqual(duplicate, service.GetUserId());
        Assert.Equal(service.GetUserId(), Preferences.GetText(StorageKey));
        Assert.False(service.IsFirstInstall());
    }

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
