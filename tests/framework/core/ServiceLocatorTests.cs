/*
 * Loads small farm services through the shared ServiceLocator and checks order, failures and
 * repeated loading. A batch maps interfaces to instances; the locator fills fields marked with
 * ServiceDependency, then wakes and starts the services. The nested services append to the static
 * Events list, which reveals the order of the calls. The constructor resets static state and
 * clears that list before each test, since both outlive the test instance.
 */
using Nexo;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.Exceptions;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Logging;
using Xunit;

namespace Framework.Tests;

/// <summary>Tests how services are loaded together with their dependencies.</summary>
public class ServiceLocatorTests
{
    /// <summary>
    /// Tests compare these numbers with VXException.ErrorCode. The exception message shows the same
    /// number in square brackets.
    /// </summary>
    private const int ServiceNotInitializedOrNotFound = 60400003;
    private const int ServiceDependencyNotInitializedOrNotFound = 60400004;
    /// <summary>
    /// Static so that the nested services can write to it without a reference to the test. xUnit
    /// runs the tests of one class one after another, so it needs no lock.
    /// </summary>
    private static readonly List<string> Events = [];
    private readonly ConsoleLog _console;

    public ServiceLocatorTests()
    {
        StaticState.Reset();
        Events.Clear();
        _console = new ConsoleLog();
    }

    private interface IMill : IService;

    private interface IField : IService;

    /// <summary>
    /// Read anew on each use, so no test keeps a locator from before the reset.
    /// </summary>
    private static ServiceLocator Locator => ServiceLocator.Instance;

    [Fact]
    public void DependenciesStartFirstAndCallbacksRunLast()
    {
        // Both callbacks are registered before anything is loaded. The configuration runs just
        // before the field wakes, while this one waits until the mill has started too.
        Locator.GetServiceAsync<IField>(_ => Events.Add("called back"));
        Locator.ConfigureAsync<IField>(_ => Events.Add("field configured"));
        // The mill comes first in the batch although it needs the field, so the expected order
        // must come from the dependency and not from the position.
        Assert.True(Locator.LoadServices(new() { [typeof(IMill)] = new Mill(), [typeof(IField)] = new Field() }));

        Assert.Equal(["field configured", "field awake", "field starts", "mill awake", "mill starts with field", "called back"], Events);
        Assert.True(Locator.IsBooted);
        Assert.Equal(ServiceStatus.Started, Locator.GetServiceStatus(typeof(IMill)));
    }

    [Fact]
    public void AMissingDependencyPreventsLoading()
    {
        // A missing dependency throws, unlike a service that fails while starting, which is merely
        // logged.
        var error = Assert.Throws<VXException>(() => Locator.LoadServices(new() { [typeof(IMill)] = new Mill() }));
        Assert.Equal(ServiceDependencyNotInitializedOrNotFound, error.ErrorCode);

        // The same services can be loaded again, and are not mistaken for a circular dependency.
        Locator.LoadServices(new() { [typeof(IMill)] = new Mill(), [typeof(IField)] = new Field() });
        Assert.True(Locator.HasService<IMill>());
    }

    /// <summary>
    /// Creating an object by reflection can wrap a constructor's exception in a
    /// TargetInvocationException. Assert.Throws compares the exact type, so a wrapped one would
    /// fail here.
    /// </summary>
    [Fact]
    public void ConstructorExceptionsReachTheCallerUnwrapped() =>
        Assert.Equal(
            "no stones",
            Assert.Throws<InvalidOperationException>(static () => ServiceUtils.LoadDependency<IField, FailingField>()).Message);

    [Fact]
    public void AServiceThatFailsToBootCanBeLoadedAgain()
    {
        // The final message of a failed load has the level Info, which the default level would
        // drop.
        Logger.GlobalSettings.Level = LogLevel.Info;

        // Without a callback, the result is true even if a service has failed.
        Assert.True(Locator.LoadServices(new() { [typeof(IField)] = new Field(new InvalidOperationException("stones")) }));
        Assert.Contains(
            "Error: [E] [ServiceLocator] Unable to initialize service Framework.Tests.ServiceLocatorTests+Field", _console.Lines);
        Assert.Equal("Log: [I] [ServiceLocator] Loading services failed!", _console.Lines[^1]);
        // A failed service is treated as absent: GetService throws with the code for a missing
        // service instead of returning null.
        Assert.Equal(ServiceNotInitializedOrNotFound, Assert.Throws<VXException>(() => Locator.GetService<IField>()).ErrorCode);

        // Creates a new Field without a failure, so the failed one must not block its interface.
        Assert.NotNull(ServiceUtils.LoadDependency<IField, Field>());
    }

    [Fact]
    public void ADuplicateServiceRejectsTheWholeBatch()
    {
        Locator.LoadServices(new() { [typeof(IField)] = new Field() });
        Assert.Throws<ArgumentException>(
            () => Locator.LoadServices(new() { [typeof(IMill)] = new Mill(), [typeof(IField)] = new Field() }));
        // The mill itself was valid, but the duplicate field must be found before anything of the
        // batch is registered.
        Assert.False(Locator.HasService<IMill>());
        Locator.LoadServices(new() { [typeof(IMill)] = new Mill() });
        Assert.True(Locator.HasService<IMill>());
    }

    [Fact]
    public void AServiceThatStartedLaterCannotBeReplaced()
    {
        var field = new Field(new InvalidOperationException("stones"));
        Locator.LoadServices(new() { [typeof(IField)] = field });
        // The locator still holds this same instance, so clearing the failure lets its next start
        // succeed.
        field.Failure = null;

        // The mill depends on the field, so loading the mill starts the field again.
        Locator.LoadServices(new() { [typeof(IMill)] = new Mill() });
        Assert.True(Locator.HasService<IField>());
        // After its late start, the field counts as loaded, and a second one is refused as a
        // duplicate.
        Assert.Throws<ArgumentException>(() => Locator.LoadServices(new() { [typeof(IField)] = new Field() }));
    }

    [Fact]
    public void ACircularDependencyIsReported()
    {
        // The shortest possible circle: the service depends on the interface under which it is
        // registered.
        var exception = Assert.Throws<VXException>(() => Locator.LoadServices(new() { [typeof(IField)] = new SelfDependentField() }));
        Assert.StartsWith("[60400015] Circular dependency found between ", exception.Message, StringComparison.Ordinal);
    }

    [Fact]
    public void AServiceMustImplementItsInterface()
    {
        // The batch accepts this pair at compile time, since Field is a service, so the mismatch
        // with IMill can be found only when loading.
        var exception = Assert.Throws<VXException>(() => Locator.LoadServices(new() { [typeof(IMill)] = new Field() }));
        Assert.StartsWith("[60400016] Invalid interface declared for Service, ", exception.Message, StringComparison.Ordinal);
    }

    [Fact]
    public void AMissingPreloadedDependencyIsReportedWithTheCaller()
    {
        var exception = Assert.Throws<VXException>(() => ServiceUtils.CheckPreloadedDependency<IMill>());
        // The message names the test class as the caller, even though the call sits in a lambda.
        Assert.Equal("[60400004] ServiceLocatorTests", exception.Message);
    }

    [Fact]
    public void AServiceWithInvalidSettingsIsNotStarted()
    {
        Locator.LoadServices(new() { [typeof(IField)] = new Field(failure: null, new InvalidSettings()) });
        Assert.False(Locator.HasService<IField>());
        // Settings are validated before Awake, so neither of the field's events is recorded.
        Assert.Empty(Events);
        Assert.Contains(_console.Lines, line => line.Contains("Service SDK sub context cannot be validated. Details: no seeds"));
    }

    /// <summary>A service that depends on a field.</summary>
    private sealed class Mill : AbstractService, IMill
    {
        /// <summary>
        /// The class itself assigns nothing but null; the locator sets the field before Start,
        /// despite readonly.
        /// </summary>
        [ServiceDependency(typeof(IField))]
        private readonly IField? _field = null;

        public void Awake() => Events.Add("mill awake");

        /// <summary>
        /// Without an injected field, the text would end after "with", and the comparison of events
        /// would fail rather than the service.
        /// </summary>
        public void Start() => Events.Add($"mill starts with {_field?.GetType().Name.ToLowerInvariant()}");

        public void Destroy()
        {
        }
    }

    private sealed class FailingField : Field
    {
        public FailingField() => throw new InvalidOperationException("no stones");
    }

    /// <summary>A service that does not start while it has a failure.</summary>
    private class Field(Exception? failure, ISubContextDef? settings = null) : AbstractService(settings), IField
    {
        /// <summary>
        /// Lets LoadDependency create a field without arguments, and serves as the base constructor
        /// of FailingField.
        /// </summary>
        public Field()
            : this(null)
        {
        }

        /// <summary>
        /// Can be changed after construction, so a test can repair a field that the locator already
        /// knows.
        /// </summary>
        public Exception? Failure { get; set; } = failure;

        public void Awake() => Events.Add("field awake");

        public void Start()
        {
            // Recorded before the failure is thrown, so a failed start leaves this event behind as
            // well.
            Events.Add("field starts");
            if (Failure != null)
            {
                throw Failure;
            }
        }

        public void Destroy()
        {
        }
    }

    private sealed class SelfDependentField : AbstractService, IField
    {
        [ServiceDependency(typeof(IField))]
        private readonly IField? _self = null;

        public void Awake() => _self?.Awake();

        public void Start()
        {
        }

        public void Destroy()
        {
        }
    }

    private sealed class InvalidSettings : ISubContextDef
    {
        public void Init()
        {
        }

        public bool Validate(out string? notValidatedReason)
        {
            // The locator includes this reason in the logged error, where the test looks for it.
            notValidatedReason = "no seeds";
            return false;
        }
    }
}
