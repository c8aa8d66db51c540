/*
 * Checks key-value lookups at two levels. Most tests go through the registered IKVStoreService,
 * whose HTTP requests an in-process backend answers with records that the constructor stores. The
 * retry tests instead drive KVStoreRequestHelper directly, with a backend that fails at once and,
 * where retries are wanted, a scheduler that runs tasks immediately. Values and error codes end up
 * as text in one shared list. Tests that use the service must wait for that list to fill, while
 * the retry tests can compare it as soon as Start returns.
 */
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

/// <summary>Tests the lookup of values in the studio's backend, which signs and verifies with its own code.</summary>
public sealed class LookupTests : NetworkTest
{
    /// <summary>
    /// Expected when the stored price "dear" cannot be read into the int property of LookupValue.
    /// </summary>
    private const int JsonParseError = 60400017;
    private readonly BackendState _backend = new(new BackendSettings { Clock = Clock.Source, GetSecret = Secrets.Get, HasDeveloperAccess = true });

    /// <summary>The looked-up values and the error codes of failed requests.</summary>
    private readonly List<string> _results = [];

    /// <summary>
    /// xUnit creates a new instance for each test case, so records, handler and services are set up
    /// anew before the test body runs.
    /// </summary>
    public LookupTests()
    {
        ContextBuilder.Create().BeginContext("ctx/common").PutData("appid", "orchadoa");
        SharedHttp.Handler = _backend.CreateHandler();

        // The keys contain characters that must be escaped in URLs. The text looks like a date, but must be returned unchanged.
        _backend.Records<object>("lookup").Set("farm/a b/hay?", new { text = "2026-03-02T09:00:00Z", price = 7 });
        // The price is deliberately no number. A third key, "oats", is requested by a test but not
        // stored here.
        _backend.Records<object>("lookup").Set("farm/a b/straw", new { price = "dear" });
        ServiceUtils.LoadMissingServices(
            (typeof(IPersistencyService), static () => new PersistencyService([new PlayerPrefsAdapter()])),
            (typeof(IUserService), static () => new UserService()),
            (typeof(ITaskSchedulerService), static () => new TaskSchedulerService()),
            (typeof(IKVStoreService), static () => new KVStoreService()));
    }

    /// <summary>
    /// Asks the locator on each access, which works because the constructor has registered the
    /// service by then.
    /// </summary>
    private static IKVStoreService KeyValueStore => ServiceLocator.Instance.GetService<IKVStoreService>();

    /// <summary>
    /// The backend belongs to this instance, so it is released here after the cleanup of the base
    /// class.
    /// </summary>
    public override void Dispose()
    {
        base.Dispose();
        _backend.Dispose();
    }

    /// <summary>A value can be requested in three ways, each of which uses either a signed request or the CDN.</summary>
    [Fact]
    public void AllRequestsReturnTheSameValue()
    {
#pragma warning disable CS0618 // Tests obsolete methods, which must still work.
        // The first pair of calls passes a value with a Data member, the second an indexable JSON
        // value and the third a LookupValue. Within each pair, the second call uses the CDN.
        KeyValueStore.GetValueForNamespaceKeyPair(
            "farm", "a b", "hay?", value => AddResult(value.Data["text"], value.Data["price"]), OnFailure);
        KeyValueStore.GetValueForNamespaceKeyPairFromCdn(
            "farm", "a b", "hay?", value => AddResult(value.Data["text"], value.Data["price"]), OnFailure);
#pragma warning restore CS0618
        KeyValueStore.GetValueForNamespaceKeyPairAsJson(
            "farm", "a b", "hay?", value => AddResult(value["text"], value["price"]), OnFailure, allowRetries: false);
        KeyValueStore.GetValueForNamespaceKeyPairFromCdnAsJson(
            "farm", "a b", "hay?", value => AddResult(value["text"], value["price"]), OnFailure, allowRetries: false);
        KeyValueStore.GetValueForNamespaceKeyPair<LookupValue>(
            "farm", "a b", "hay?", value => AddResult(value.text, value.price), OnFailure, allowRetries: false);
        KeyValueStore.GetValueForNamespaceKeyPairFromCdn<LookupValue>(
            "farm", "a b", "hay?", value => AddResult(value.text, value.price), OnFailure, allowRetries: false);
        // A failed request adds its error code to the same list, so the wait still ends and the
        // assertion then shows that code.
        WaitFor(() => _results.Count == 6);
        Assert.All(_results, static result => Assert.Equal("2026-03-02T09:00:00Z 7", result));

        // Formatting as text makes the different value types comparable: a price of 7 gives "7"
        // whether it arrives as JSON or as an int. A text that had been parsed into a date would
        // print differently and fail the test.
        void AddResult(object? text, object? price) => _results.Add($"{text} {price}");
    }

    /// <summary>
    /// "straw" exists but its price is no number, while "oats" has no record, so the two cases
    /// separate an unreadable value from a missing one.
    /// </summary>
    [Theory]
    [InlineData("straw", JsonParseError)]
    [InlineData("oats", KVStoreServiceConsts.ErrorCode.NamespaceOrKeyNotFound)]
    public void ErrorsAreReportedByTheirCode(string key, int expectedErrorCode)
    {
        KeyValueStore.GetValueForNamespaceKeyPair<LookupValue>(
            "farm", "a b", key, static _ => Assert.Fail("The value is missing or invalid."), OnFailure, allowRetries: false);
        WaitFor(() => _results.Count > 0);
        Assert.Equal([$"{expectedErrorCode}"], _results);
    }

    /// <summary>The delay between two requests doubles until it reaches five minutes. The scheduler of this test does not wait.</summary>
    [Fact]
    public void AFailingBackendIsRequestedElevenTimes()
    {
        // One object serves as both adapters. It answers synchronously and the scheduler runs
        // tasks at once, so the whole chain of retries has finished when Start returns.
        var backend = new FailingBackend();
        var scheduler = new ImmediateScheduler();
        var request = new GetNamespaceKeyPairRequest(userId: "7", "farm", "a b", "hay?");
        new KVStoreRequestHelper(backend, backend, scheduler, request, useCdn: false, allowRetries: true, OnFailure).Start();
        // The ten failures before the last one lead to retries and are not reported.
        Assert.Equal([$"{RestConsts.RemoteCoreErrorCodes.Unknown}"], _results);
        Assert.Equal(11, backend.RequestCount);
        // Eleven requests have ten pauses between them. Doubling from 1 gives nine values up to
        // 256; the next would be 512 and is capped at 300 seconds. The failure after that pause is
        // final.
        Assert.Equal([1, 2, 4, 8, 16, 32, 64, 128, 256, 300], scheduler.DelaysInSeconds);
    }

    [Fact]
    public void WithoutASchedulerTheFirstFailureIsFinal()
    {
        // Retries are allowed here, but without a scheduler there is nothing to delay them, so one
        // request is made. The success that follows the error must not add a second result or
        // start another request.
        var backend = new FailingBackend { SendsLateResponse = true };
        var request = new GetNamespaceKeyPairRequest(userId: "7", "farm", "a b", "hay?");
        new KVStoreRequestHelper(
            backend, backend, taskSchedulerService: null, request, useCdn: true, allowRetries: true, OnFailure).Start();
        Assert.Equal(1, backend.RequestCount);
        Assert.Equal([$"{RestConsts.RemoteCoreErrorCodes.Unknown}"], _results);
    }

    private void OnFailure(int code) => _results.Add($"{code}");

    /// <summary>
    /// The property names match the fields of the stored records, including their lower case.
    /// </summary>
    private sealed class LookupValue : SerializableBaseObject
    {
        public string text { get; set; } = "";

        public int price { get; set; }
    }

    /// <summary>Runs all tasks without their delays, and records these delays.</summary>
    private sealed class ImmediateScheduler : TaskSchedulerService
    {
        public List<float> DelaysInSeconds { get; } = [];

        /// <summary>
        /// Receives milliseconds, so 1000 is recorded as 1. The task runs before this method
        /// returns, which nests each retry inside the previous one. The returned action has nothing
        /// left to do.
        /// </summary>
        public override Action ScheduleTaskRealtime(float delayTime, Action task)
        {
            DelaysInSeconds.Add(delayTime / 1000);
            task();
            return static () => { };
        }
    }

    private sealed class FailingBackend : IKVStoreApiAdapter, IKVStoreCdnAdapter
    {
        public int RequestCount { get; private set; }

        /// <summary>Whether each error is followed by a valid response, which must be ignored.</summary>
        public bool SendsLateResponse { get; init; }

        /// <summary>
        /// The error goes out before the optional success, and this order is what makes the
        /// response late.
        /// </summary>
        public void GetValueForNamespaceKeyPair(
            GetNamespaceKeyPairRequest request,
            RestConsts.InternalSuccessHandler<GetNamespaceKeyPairResponse> successHandler,
            RestConsts.InternalErrorHandler errorHandler,
            bool skipValidation)
        {
            RequestCount++;
            errorHandler(RestUtils.CreateGenericResponseParseError("moo"));
            if (SendsLateResponse)
            {
                successHandler(new GetNamespaceKeyPairResponse());
            }
        }

        /// <summary>
        /// Forwards to the other method, so RequestCount covers both kinds of request.
        /// </summary>
        public void GetValueForNamespaceKeyPairFromCdn(
            GetNamespaceKeyPairRequest request,
            RestConsts.InternalSuccessHandler<GetNamespaceKeyPairResponse> successHandler,
            RestConsts.InternalErrorHandler errorHandler,
            bool skipValidation) => GetValueForNamespaceKeyPair(request, successHandler, errorHandler, skipValidation);
    }
}
