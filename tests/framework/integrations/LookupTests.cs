using Backend;
using Framework.Tests.Network;
using Nexo;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Network.Rest;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Core.Services.Scheduler;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.KVStore;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Persistence.Adapters;
using Vrelworks.Framework.Services.User;
using Xunit;

namespace Framework.Tests.Integrations;

/// <summary>Values of the studio's backend, which signs and checks with code of its own.</summary>
public sealed class LookupTests : NetworkTest
{
    private readonly BackendState _world = new(new BackendSettings { Clock = Clock.Source, Secret = Secrets.Get, HasControls = true });
    private readonly List<string> _ends = [];

    public LookupTests()
    {
        ContextBuilder.Create().BeginContext("ctx/common").PutData("appid", "orchadoa");
        WebGateway.Handler = _world.CreateHandler();
        _world.Records<object>("lookup").Set("farm/a b/hay?", new { text = "2026-03-02T09:00:00Z", price = 7 });
        _world.Records<object>("lookup").Set("farm/a b/straw", new { price = "dear" });
        ServiceUtils.LoadMissingServices(
            (typeof(IPersistencyService), static () => new PersistencyService([new PlayerPrefsAdapter()])),
            (typeof(IUserService), static () => new UserService()),
            (typeof(ITaskSchedulerService), static () => new TaskSchedulerService()),
            (typeof(IKVStoreService), static () => new KVStoreService()));
    }

    private static IKVStoreService Service => ServiceLocator.Instance.GetService<IKVStoreService>();

    public override void Dispose()
    {
        base.Dispose();
        _world.Dispose();
    }

    [Fact]
    public void BothWaysLeadToTheValueInEachForm()
    {
#pragma warning disable CS0618 // They still work.
        Service.GetValueForNamespaceKeyPair("farm", "a b", "hay?", found => End($"{found.Data["text"]} {found.Data["price"]}"), Fail);
        Service.GetValueForNamespaceKeyPairFromCdn("farm", "a b", "hay?", found => End($"{found.Data["text"]} {found.Data["price"]}"), Fail);
#pragma warning restore CS0618
        Service.GetValueForNamespaceKeyPairAsJson("farm", "a b", "hay?", found => End($"{found["text"]} {found["price"]}"), Fail, false);
        Service.GetValueForNamespaceKeyPairFromCdnAsJson("farm", "a b", "hay?", found => End($"{found["text"]} {found["price"]}"), Fail, false);
        Service.GetValueForNamespaceKeyPair<Ware>("farm", "a b", "hay?", found => End($"{found.text} {found.price}"), Fail, false);
        Service.GetValueForNamespaceKeyPairFromCdn<Ware>("farm", "a b", "hay?", found => End($"{found.text} {found.price}"), Fail, false);
        Await(() => _ends.Count == 6);
        Assert.All(_ends, static end => Assert.Equal("2026-03-02T09:00:00Z 7", end));
    }

    [Theory]
    [InlineData("straw", 60400017)]
    [InlineData("oats", KVStoreServiceConsts.ErrorCode.NamespaceOrKeyNotFound)]
    public void AnErrorIsToldByItsCode(string key, int code)
    {
        Service.GetValueForNamespaceKeyPair<Ware>("farm", "a b", key, _ => End("found"), Fail, false);
        Await(() => _ends.Count > 0);
        Assert.Equal([$"{code}"], _ends);
    }

    [Fact]
    public void ABackendThatKeepsFailingIsAskedElevenTimes()
    {
        var backend = new FailingBackend();
        var scheduler = new ImpatientScheduler();
        var request = new GetNamespaceKeyPairRequest("7", "farm", "a b", "hay?");
        new KVStoreRequestHelper(backend, backend, scheduler, request, useCdn: false, allowRetries: true, Fail).Start();
        Assert.Equal(["10000"], _ends);
        Assert.Equal(11, backend.Count);
        Assert.Equal([1, 2, 4, 8, 16, 32, 64, 128, 256, 300], scheduler.Waits);

        new KVStoreRequestHelper(backend, backend, null, request, useCdn: true, allowRetries: true, Fail).Start();
        Assert.Equal(12, backend.Count);
    }

    private void End(string end) => _ends.Add(end);

    private void Fail(int code) => _ends.Add($"{code}");

    private sealed class Ware : SerializableBaseObject
    {
        public string text { get; set; } = "";

        public int price { get; set; }
    }

    private sealed class ImpatientScheduler : TaskSchedulerService
    {
        public List<float> Waits { get; } = [];

        public override Action ScheduleTaskRealtime(float delayTime, Action task)
        {
            Waits.Add(delayTime / 1000);
            task();
            return static () => { };
        }
    }

    private sealed class FailingBackend : IKVStoreApiAdapter, IKVStoreCdnAdapter
    {
        public int Count { get; private set; }

        public void GetValueForNamespaceKeyPair(
            GetNamespaceKeyPairRequest request,
            RestConsts.InternalSuccessHandler<GetNamespaceKeyPairResponse> successHandler,
            RestConsts.InternalErrorHandler errorHandler,
            bool skipValidation)
        {
            Count++;
            errorHandler(RestUtils.CreateGenericResponseParseError("moo"));

            // A late answer is heard no more, unless another attempt waits for one.
            if (Count > 11)
            {
                successHandler(new GetNamespaceKeyPairResponse());
            }
        }

        public void GetValueForNamespaceKeyPairFromCdn(
            GetNamespaceKeyPairRequest request,
            RestConsts.InternalSuccessHandler<GetNamespaceKeyPairResponse> successHandler,
            RestConsts.InternalErrorHandler errorHandler,
            bool skipValidation) => GetValueForNamespaceKeyPair(request, successHandler, errorHandler, skipValidation);
    }
}
