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
    private const string Key = "userService_UserId";
    private readonly HeadlessHost _host = new();

    public void Dispose() => _host.Dispose();

    [Fact]
    public void KeepsTheIdThroughTheLossOfEitherCopy()
    {
        var first = Start();
        var id = first.GetUserId();
        Assert.Matches("^[0-9a-f]{32}$", id);
        Assert.True(first.IsFirstInstall());

        _host.Now = DateTimeOffset.UtcNow + TimeSpan.FromDays(4);
        Cache.RunGarbageCollector(force: true);
        Preferences.DeleteAll();
        var second = Start();
        Assert.Equal(id, second.GetUserId());
        Assert.False(second.IsFirstInstall());

        second.Delete();
        Assert.Equal(id, Start().GetUserId());
        Preferences.Delete(Key);
        Assert.Equal(id, Start().GetUserId());

        Cache.File(Key, CacheOptions.Permanent).WriteAllText("\0\0\0");
        Assert.Equal(id, Start().GetUserId());
        Cache.File(Key, CacheOptions.Permanent).WriteAllText("\0\0\0");
        Preferences.Delete(Key);
        Assert.Matches("^[0-9a-f]{32}$", Start().GetUserId());
    }

    [Fact]
    public void AnIdThatWasAskedForTooEarlyYieldsToTheStoredOne()
    {
        var id = Start().GetUserId();
        Preferences.DeleteAll();
        var early = new UserService();
        Assert.NotEqual(id, early.GetUserId());
        Assert.Equal(id, Start(early).GetUserId());
    }

    [Fact]
    public void AnIdIsKeptAlsoWhereThereIsNoRoomForItsCopy()
    {
        File.WriteAllText(Path.Combine(_host.DataFolder, "VCache"), "in the place of the folder");
        var id = Start().GetUserId();
        Assert.Equal(id, Preferences.GetText(Key));
        Assert.Equal(id, Start().GetUserId());
        Assert.True(ServiceLocator.Instance.HasService<IUserService>());
    }

    [Fact]
    public void AnIdThatManyHaveIsReplacedWithoutBeingAFirstInstall()
    {
        var duplicate = UserServiceConsts.KnownDuplicateUserIdMap.First();
        Preferences.SetText(Key, duplicate);
        var service = Start();
        Assert.NotEqual(duplicate, service.GetUserId());
        Assert.Equal(service.GetUserId(), Preferences.GetText(Key));
        Assert.False(service.IsFirstInstall());
    }

    private static UserService Start(UserService? service = null)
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
