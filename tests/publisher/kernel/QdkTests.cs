/*
 * Checks Qdk, a container built in two stages. Packages, factories and decorators are first
 * registered with _builder; Build then creates the services, and Dispose ends them in reverse
 * order. The small packages and services at the end of the class write their names to the shared
 * list Steps when they are initialized or disposed, so a test can compare the exact order. The
 * later tests build containers from the publisher's own packages and check which services they
 * supply and what is left after disposal.
 */
using Nexo;
using Quenza.Authentication.Facebook;
using Quenza.Content.QLocalization;
using Quenza.Core;
using Quenza.Core.NexoUtil;
using Quenza.Core.Tasks;
using Quenza.Core.Util;
using Xunit;

namespace Publisher.Tests.Kernel;

public class QdkTests : PublisherTestBase
{
    /// <summary>
    /// Static because the builder creates the packages from their types, so a test cannot hand them
    /// a list. xUnit runs the tests of one class one after another, and the constructor empties the
    /// list before each.
    /// </summary>
    private static readonly List<string> Steps = [];
    private readonly Qdk.Builder _builder = new(new QdkSettings("orchard", "1.2"));

    public QdkTests() => Steps.Clear();

    /// <summary>Garden and Ground depend on each other. This cycle must not prevent their registration.</summary>
    [Fact]
    public void PackagesAreRegisteredOnceAfterTheirDependencies()
    {
        // Roof needs Ground first, and Ground needs Garden. Garden needs Ground again, which is
        // already in progress, so Garden is initialized first, then Ground, Walls and Roof.
        // Registering Walls afterwards adds nothing.
        _builder.Register<Roof>();
        _builder.Register<Walls>();
        Assert.Equal(["Garden", "Ground", "Walls", "Roof"], Steps);
        Assert.Equal(4, _builder.StateDependencies);
    }

    /// <summary>The failed package is not registered again.</summary>
    [Fact]
    public void AllOtherPackagesCanBeRegisteredAfterOneHasFailed()
    {
        // The exception from the package's constructor arrives as it is, not wrapped by
        // reflection.
        Assert.Equal("no ground", Assert.Throws<InvalidOperationException>(_builder.Register<Swamp>).Message);

        _builder.RegisterAll();
        Assert.Contains("Roof", Steps);

        // Roof and its dependencies are only four packages.
        Assert.True(_builder.StateDependencies > 4);
    }

    [Fact]
    public void TheLastFactoryOfAServiceIsUsedAndItsResultIsDecorated()
    {
        _builder.SetFactory(static _ => new Service("replaced"));
        _builder.SetFactory(static _ => new Service("used"));
        // Decorators run in the order they were added, each on the result of the one before:
        // "used" becomes "used, decorated" and then "used, decorated twice".
        _builder.AddDecorator<Service>(static (_, service) => new Service($"{service.Name}, decorated"));
        _builder.AddDecorator<Service>(static (_, service) => new Service($"{service.Name} twice"));

        using var qdk = _builder.Build(validateDependencyUnions: true);
        Assert.Equal("used, decorated twice", qdk.Get<Service>().Name);
        Assert.Equal("orchard", qdk.Get<QdkSettings>().AppId);
    }

    /// <summary>A service that another factory needs is created before its turn.</summary>
    [Fact]
    public void ServicesAreCreatedInOrderOfTheirFirstFactory()
    {
        _builder.SetFactory(static _ => new Service("replaced"));
        // Asking for Other here creates it while this factory is still running. Other is therefore
        // finished before IDisposable, although its factory was set later.
        _builder.SetFactory<IDisposable>(static qdk => new Service($"outer of {qdk.Get<Other>().Name}"));
        _builder.SetFactory(static _ => new Other("inner"));
        _builder.SetFactory(static _ => new Service("used"));

        // An exception in a subscriber does not stop the construction.
        var createdTypes = new List<string>();
        Qdk.Initializer.OnTypeConstructionFinished += static _ => throw new InvalidOperationException("boom");
        // Names of nested types contain a plus sign before the last part, so the split uses both
        // separators and keeps only the short name.
        Qdk.Initializer.OnTypeConstructionFinished += fullName => createdTypes.Add(fullName.Split('.', '+')[^1]);
        using var qdk = _builder.Build(validateDependencyUnions: true);
        // Service has two factories but keeps the place of the first, ahead of IDisposable.
        Assert.Equal(["QdkSettings", "Service", "Other", "IDisposable"], createdTypes);
    }

    /// <summary>The disposal actions of a service run before the service is disposed, the most recent action first.</summary>
    [Fact]
    public void ServicesAreDisposedOnceInReverseOrder()
    {
        _builder.SetFactory(static _ => new Service("first"));
        _builder.SetFactory(static _ => new Other("second"));
        _builder.SetFactory<IDisposable>(static _ => new Service("third"));
        _builder.OnDispose<Other>(static () => Steps.Add("action 1"));
        // Sits between two other actions to show that a failing action is logged and neither stops
        // the remaining ones nor the disposal of the service.
        _builder.OnDispose<Other>(static () => throw new InvalidOperationException("boom"));
        var qdk = _builder.Build(validateDependencyUnions: true);
        qdk.OnDispose<Other>(static () => Steps.Add("action 3"));

        qdk.Dispose();
        // The second call must change nothing, so each name appears only once in Steps.
        qdk.Dispose();
        Assert.Equal(["third", "action 3", "action 1", "second", "first"], Steps);
        // The log recorder appends the message of the exception in brackets, which is why "boom"
        // appears twice.
        Assert.Equal(["Exception thrown during registered disposal action Other of Other: boom (boom)"], LoggedMessages);
        Assert.Equal(
            "Attempting to get Service which has not been registered with set or set factory",
            Assert.Throws<InvalidOperationException>(() => qdk.Get<Service>()).Message);
    }

    [Fact]
    public void ADependencyCycleIsReportedWithItsPath()
    {
        _builder.SetFactory(static qdk => new Service(qdk.Get<Other>().Name));
        _builder.SetFactory(static qdk => new Other(qdk.Get<Service>().Name));

        // The factories run during Build, so the cycle is found there, even with the validation of
        // unions switched off.
        var error = Assert.Throws<InvalidOperationException>(() => _builder.Build(validateDependencyUnions: false));

        Assert.Equal("Cycle detected when executing factory for Service\nOther -> Service -> Service", error.Message);
    }

    [Fact]
    public void AFactoryCanReturnNull()
    {
        // Null counts as a registered result: it passes through the decorator, and Get returns it,
        // whereas an unregistered type would make Get throw.
        _builder.SetFactory(static _ => (Service)null!);
        _builder.AddDecorator<Service>(static (_, service) => service);
        using var qdk = _builder.Build(validateDependencyUnions: true);
        Assert.Null(qdk.Get<Service>());
    }

    [Fact]
    public void DecoratorsCanBeRemoved()
    {
        _builder.AddDecorator<Service>(static (_, service) => service);
        Assert.True(_builder.RemoveDecorators<Service>());
        Assert.False(_builder.RemoveDecorators<Service>());
    }

    [Fact]
    public void ATypeOrFactoryCannotBeNull()
    {
        using var qdk = _builder.Build(validateDependencyUnions: true);
        Assert.Equal("type", Assert.Throws<ArgumentNullException>(() => qdk.Get(null!)).ParamName);
        Assert.Equal("factory", Assert.Throws<ArgumentNullException>(() => _builder.SetFactory<Service>(null!)).ParamName);
    }

    [Fact]
    public void AMissingExpectedPackageCausesAWarningOrAnError()
    {
        const string Advice = " Fence if Garden is registered. Please either register the package Farm containing Fence "
            + "or remove the package Farm containing Garden";
        // Garden's attribute names Farm.Fence, which is not registered. Since it is not required,
        // Build only logs a warning.
        _builder.Register<Garden>();
        _builder.Build(validateDependencyUnions: true).Dispose();
        Assert.Equal(["The class Garden suggests" + Advice + " to remove this warning."], TakeLoggedMessages());

        _builder.Register<StrictGarden>();
        // Without validation, even the missing required package is accepted. The next Build, on
        // the same builder, shows that validation turns it into an error.
        _builder.Build(validateDependencyUnions: false).Dispose();
        var error = Assert.Throws<InvalidOperationException>(() => _builder.Build(validateDependencyUnions: true));
        Assert.Equal("The class StrictGarden requires" + Advice, error.Message);
    }

    [Fact]
    public void WithoutTheEnginePortableServicesAreUsed()
    {
        using var qdk = BuildWith(typeof(QdkDependencyCoreUtil));
        Assert.IsType<SingleThreadDispatcher>(qdk.Get<ThreadDispatcherBase>());
        Assert.IsType<InMemoryPreferences>(qdk.Get<PreferencesBase>());
        // One object serves all three types, so what is reported through the producer can be seen
        // through the consumer.
        Assert.Same(qdk.Get<ApplicationLifecycle>(), qdk.Get<IApplicationLifecycleConsumer>());
        Assert.Same(qdk.Get<ApplicationLifecycle>(), qdk.Get<IApplicationLifecycleProducer>());
    }

    /// <summary>
    /// When two factories are set for one service, the last one wins. Both orders are tested
    /// because the engine's services must win even when their package comes first.
    /// </summary>
    [Theory]
    [InlineData(typeof(QdkDependencyCoreUtilNexo), typeof(QdkDependencyCoreUtil))]
    [InlineData(typeof(QdkDependencyCoreUtil), typeof(QdkDependencyCoreUtilNexo))]
    public void EngineServicesReplacePortableServicesInAnyOrder(Type firstPackage, Type secondPackage)
    {
        using var qdk = BuildWith(firstPackage, secondPackage);
        Assert.IsType<NexoPreferences>(qdk.Get<PreferencesBase>());
        Assert.Same(qdk.Get<ThreadDispatcherBase>().GenerateHeartBeat(), qdk.Get<IHeartBeat>());
    }

    [Fact]
    public void AllPackagesWorkTogetherAndCleanUpWhenDisposed()
    {
        // The settings and the translator factory below are supplied by the test, as an app would
        // do.
        _builder.RegisterAll(new PublisherTypes());
        _builder.Set(new LoginChannelFacebookSettings("7", permissions: null, facebookWrapper: null, clientToken: null));
        _builder.SetFactory(static qdk => new TranslatorSettings.Builder(
            qdk.Get<LocalizationSettings>(), qdk.Get<LocaleSelectorBase>(), NexoQLocAssetLoader.FindResource).Build());
        var qdk = _builder.Build(validateDependencyUnions: true);
        // Fetched before disposal, because Get throws once the container has been disposed.
        var dispatcher = qdk.Get<ThreadDispatcherBase>();
        Host.RunFrames();

        qdk.Dispose();
        // Gives the engine time to finish removing objects before the scene is checked.
        Host.Run(1);

        Assert.True(dispatcher.IsDisposed);
        Assert.Empty(Scene.Roots);

        // Services report that requests still in progress have failed.
        Assert.All(LoggedMessages, static line => Assert.Contains("The service client was disposed.", line, StringComparison.Ordinal));
    }

    [Fact]
    public void DelaysUseTheDispatcherOfTheContainerUntilItIsDisposed()
    {
        var dispatcher = new ManualThreadDispatcher(invokeOnThisThread: false);
        _builder.Register<QdkDependencyCoreTasks>();
        _builder.Set<ThreadDispatcherBase>(dispatcher);
        var qdk = _builder.Build(validateDependencyUnions: true);
        var delay = TaskUtil.Delay(TimeSpan.Zero);
        // Even a delay of zero goes through the dispatcher, and this one does nothing until its
        // queue is processed by hand.
        Assert.False(delay.IsCompleted);

        dispatcher.ProcessQueue();
        Assert.True(delay.IsCompleted);

        qdk.Dispose();

        // Later delays end without creating another dispatcher.
        Assert.True(TaskUtil.Delay(TimeSpan.Zero).IsCompletedSuccessfully);
        Assert.Null(SceneObject.Find("Nexo Thread Dispatcher"));
    }

    /// <summary>
    /// Registers the packages in the order given, which the test of both orders relies on.
    /// </summary>
    private static Qdk BuildWith(params Type[] packages)
    {
        var builder = new Qdk.Builder(new QdkSettings("", ""));
        Array.ForEach(packages, builder.Register);
        return builder.Build(validateDependencyUnions: true);
    }

    [Qdk.DependencyUnionExpected("Farm.Garden", "Farm.Fence", required: false)]
    public class Garden : Qdk.Dependency<Ground>
    {
        public override void Init(Qdk.Builder qdkBuilder) => Steps.Add("Garden");
    }

    /// <summary>
    /// Its attribute also names Farm.Garden, so the messages speak of Garden being registered while
    /// naming StrictGarden as the class. It inherits Init and therefore adds "Garden" to Steps.
    /// </summary>
    [Qdk.DependencyUnionExpected("Farm.Garden", "Farm.Fence", required: true)]
    public class StrictGarden : Garden;

    public class Ground : Qdk.Dependency<Garden>
    {
        public override void Init(Qdk.Builder qdkBuilder) => Steps.Add("Ground");
    }

    /// <summary>
    /// Fails in its constructor, so Init is never reached and "Swamp" does not appear in Steps.
    /// </summary>
    public class Swamp : Qdk.Dependency
    {
        public Swamp() => throw new InvalidOperationException("no ground");

        public override void Init(Qdk.Builder qdkBuilder) => Steps.Add("Swamp");
    }

    public class Walls : Qdk.Dependency<Ground>
    {
        public override void Init(Qdk.Builder qdkBuilder) => Steps.Add("Walls");
    }

    /// <summary>
    /// The order of the type arguments matters to the expected steps: Ground is registered before
    /// Walls.
    /// </summary>
    public class Roof : Qdk.Dependency<Ground, Walls>
    {
        public override void Init(Qdk.Builder qdkBuilder) => Steps.Add("Roof");
    }

    /// <summary>
    /// Limits RegisterAll to the public types of the assembly that contains Qdk, which keeps out
    /// the test's own packages, such as the failing Swamp.
    /// </summary>
    private sealed class PublisherTypes : Qdk.Builder.ITypeLocator
    {
        public IEnumerable<Type> GetTypes() => typeof(Qdk).Assembly.GetExportedTypes();
    }

    /// <summary>
    /// A separate type with the same behaviour, so that a container can hold two services that both
    /// record their disposal.
    /// </summary>
    private sealed class Other(string name) : Service(name);

    private class Service(string name) : IDisposable
    {
        public string Name => name;

        public void Dispose() => Steps.Add(name);
    }
}
