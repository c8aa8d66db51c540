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
    private static readonly List<string> Steps = [];
    private readonly Qdk.Builder _builder = new(new QdkSettings("orchard", "1.2"));

    public QdkTests() => Steps.Clear();

    [Fact]
    public void PackagesAreRegisteredOnceAfterTheirDependencies()
    {
        _builder.Register<Roof>();
        _builder.Register<Walls>();
        Assert.Equal(["Garden", "Ground", "Walls", "Roof"], Steps);
        Assert.Equal(4, _builder.StateDependencies);

        var all = new Qdk.Builder(new QdkSettings("", ""));
        Steps.Clear();
        Assert.Equal("no ground", Assert.Throws<InvalidOperationException>(all.Register<Swamp>).Message);

        all.RegisterAll();
        Assert.Contains("Roof", Steps);
        Assert.True(all.StateDependencies > 4);
    }

    [Fact]
    public void ServicesAreCreatedInOrderOfTheirFirstFactoryAndDisposedInReverse()
    {
        _builder.SetFactory(_ => new Service("replaced"));
        _builder.SetFactory<IDisposable>(q => new Service($"outer of {q.Get<Other>().Name}"));
        _builder.SetFactory(_ => new Other("inner"));
        _builder.SetFactory(_ => new Service("first"));
        _builder.AddDecorator<Service>((_, service) => new Service($"{service.Name}, decorated"));
        _builder.AddDecorator<Service>((_, service) => new Service($"{service.Name} twice"));
        _builder.OnDispose<Other>(() => Steps.Add("action 1"));
        _builder.OnDispose<Other>(() => throw new InvalidOperationException("boom"));
        var built = new List<string>();
        Qdk.Initializer.OnTypeConstructionFinished += _ => throw new InvalidOperationException("an onlooker");
        Qdk.Initializer.OnTypeConstructionFinished += name => built.Add(name.Split('.', '+')[^1]);

        var qdk = _builder.Build(validateDependencyUnions: true);
        qdk.OnDispose<Other>(() => Steps.Add("action 3"));

        Assert.Equal(["QdkSettings", "Service", "Other", "IDisposable"], built);
        Assert.Equal("first, decorated twice", qdk.Get<Service>().Name);
        Assert.Equal("orchard", qdk.Get<QdkSettings>().AppId);

        qdk.Dispose();
        qdk.Dispose();
        Assert.Equal(["outer of inner", "action 3", "action 1", "inner", "first, decorated twice"], Steps);
        Assert.Equal(["Exception thrown during registered disposal action Other of Other: boom (boom)"], LoggedMessages);
        Assert.Equal(
            "Attempting to get Service which has not been registered with set or set factory",
            Assert.Throws<InvalidOperationException>(() => qdk.Get<Service>()).Message);
    }

    [Fact]
    public void ADependencyCycleIsReportedWithItsPath()
    {
        _builder.SetFactory(q => new Service(q.Get<Other>().Name));
        _builder.SetFactory(q => new Other(q.Get<Service>().Name));

        var error = Assert.Throws<InvalidOperationException>(() => _builder.Build(validateDependencyUnions: false));

        Assert.Equal("Cycle detected when executing factory for Service\nOther -> Service -> Service", error.Message);
    }

    [Fact]
    public void AFactoryCanReturnNull()
    {
        _builder.SetFactory(_ => (Service)null!);
        _builder.AddDecorator<Service>((_, service) => service);
        using var qdk = _builder.Build(validateDependencyUnions: true);
        Assert.Null(qdk.Get<Service>());

        Assert.True(_builder.RemoveDecorators<Service>());
        Assert.False(_builder.RemoveDecorators<Service>());
        Assert.Equal("type", Assert.Throws<ArgumentNullException>(() => qdk.Get(null!)).ParamName);
        Assert.Equal("factory", Assert.Throws<ArgumentNullException>(() => _builder.SetFactory<Service>(null!)).ParamName);
    }

    [Fact]
    public void AMissingExpectedPackageCausesAWarningOrAnError()
    {
        const string Advice = " Fence if Garden is registered. Please either register the package Farm containing Fence "
            + "or remove the package Farm containing Garden";
        _builder.Register<Garden>();
        _builder.Build(validateDependencyUnions: true).Dispose();
        Assert.Equal(["The class Garden suggests" + Advice + " to remove this warning."], TakeLoggedMessages());

        _builder.Register<StrictGarden>();
        _builder.Build(validateDependencyUnions: false).Dispose();
        var error = Assert.Throws<InvalidOperationException>(() => _builder.Build(validateDependencyUnions: true));
        Assert.Equal("The class StrictGarden requires" + Advice, error.Message);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void EngineServicesReplacePortableServicesInAnyOrder(bool isEngineFirst)
    {
        using (var portable = Build(typeof(QdkDependencyCoreUtil)))
        {
            Assert.IsType<SingleThreadDispatcher>(portable.Get<ThreadDispatcherBase>());
            Assert.IsType<InMemoryPreferences>(portable.Get<PreferencesBase>());
            Assert.Same(portable.Get<ApplicationLifecycle>(), portable.Get<IApplicationLifecycleConsumer>());
            Assert.Same(portable.Get<ApplicationLifecycle>(), portable.Get<IApplicationLifecycleProducer>());
        }

        Type[] both = [typeof(QdkDependencyCoreUtil), typeof(QdkDependencyCoreUtilNexo)];
        using var engine = Build(isEngineFirst ? [both[1], both[0]] : both);
        Assert.IsType<NexoPreferences>(engine.Get<PreferencesBase>());
        Assert.Same(engine.Get<ThreadDispatcherBase>().GenerateHeartBeat(), engine.Get<IHeartBeat>());
    }

    [Fact]
    public void AllPackagesWorkTogetherAndCleanUp()
    {
        _builder.RegisterAll(new PublisherTypes());
        _builder.Set(new LoginChannelFacebookSettings("7", null, null, null));
        _builder.SetFactory(static packages => new TranslatorSettings.Builder(
            packages.Get<LocalizationSettings>(), packages.Get<LocaleSelectorBase>(), NexoQLocAssetLoader.FindResource).Build());
        var qdk = _builder.Build(validateDependencyUnions: true);
        var dispatcher = qdk.Get<ThreadDispatcherBase>();
        Host.RunFrames();

        qdk.Dispose();
        Host.Run(1);

        Assert.True(dispatcher.IsDisposed);
        Assert.Empty(Scene.Roots);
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
        Assert.False(delay.IsCompleted);

        dispatcher.ProcessQueue();
        Assert.True(delay.IsCompleted);

        qdk.Dispose();

        Assert.True(TaskUtil.Delay(TimeSpan.Zero).IsCompletedSuccessfully);
        Assert.Null(SceneObject.Find("Nexo Thread Dispatcher"));
    }

    private static Qdk Build(params Type[] packages)
    {
        var builder = new Qdk.Builder(new QdkSettings("", ""));
        Array.ForEach(packages, builder.Register);
        return builder.Build(validateDependencyUnions: true);
    }

    [Qdk.DependencyUnionExpected("Farm.Garden", "Farm.Fence", false)]
    public class Garden : Qdk.Dependency<Ground>
    {
        public override void Init(Qdk.Builder qdkBuilder) => Steps.Add("Garden");
    }

    [Qdk.DependencyUnionExpected("Farm.Garden", "Farm.Fence", true)]
    public class StrictGarden : Garden;

    public class Ground : Qdk.Dependency<Garden>
    {
        public override void Init(Qdk.Builder qdkBuilder) => Steps.Add("Ground");
    }

    public class Swamp : Qdk.Dependency
    {
        public Swamp() => throw new InvalidOperationException("no ground");

        public override void Init(Qdk.Builder qdkBuilder) => Steps.Add("Swamp");
    }

    public class Walls : Qdk.Dependency<Ground>
    {
        public override void Init(Qdk.Builder qdkBuilder) => Steps.Add("Walls");
    }

    public class Roof : Qdk.Dependency<Ground, Walls>
    {
        public override void Init(Qdk.Builder qdkBuilder) => Steps.Add("Roof");
    }

    private sealed class PublisherTypes : Qdk.Builder.ITypeLocator
    {
        public IEnumerable<Type> GetTypes() => typeof(Qdk).Assembly.GetExportedTypes();
    }

    private sealed class Other(string name) : Service(name);

    private class Service(string name) : IDisposable
    {
        public string Name => name;

        public void Dispose() => Steps.Add(name);
    }
}
