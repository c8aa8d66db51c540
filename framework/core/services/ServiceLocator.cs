using System.Reflection;
using Nexo;
using Vrelworks.Framework.Core.Exceptions;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Core.Services.Base;

/// <summary>Starts the studio's services and provides them by type. Must be used on the main thread.</summary>
/// <remarks>
/// Each service starts after the services that it depends on. Only services that have started successfully are registered.
/// </remarks>
public class ServiceLocator
{
    private static readonly Logger Logger = Logger.Factory.Create<ServiceLocator>();
    private static ServiceLocator? _instance;

    private readonly Dictionary<Type, ServiceDecorator> _serviceDict = [];
    private readonly Dictionary<Type, List<Action<IService>>> _serviceLoadActionDict = [];
    private readonly Dictionary<Type, List<Action<IService>>> _configureActionDict = [];

    /// <summary>The types whose service is being started, used to detect circular dependencies.</summary>
    private readonly List<Type> _wipServices = [];
    private readonly Dictionary<Type, IService> _availableServices = [];

    /// <summary>The types whose service could not be started. Another instance can be loaded for them.</summary>
    private readonly HashSet<Type> _failedServiceTypes = [];
    private bool _firstRun = true;

    static ServiceLocator() => StaticState.OnReset(static () => _instance = null);

    private ServiceLocator()
    {
    }

    public static ServiceLocator Instance => _instance ??= new ServiceLocator();

    /// <summary>Whether the first call to <see cref="LoadServices"/> has started its services.</summary>
    public bool IsBooted { get; private set; }

    /// <summary>
    /// Starts a group of services, then calls the callback and returns its result. Without a callback, returns true, even if some services
    /// could not be started.
    /// </summary>
    public bool LoadServices(Dictionary<Type, IService> services, ConfigurationFunction? loadPostCallback = null)
    {
        AddAvailableServices(services);
        try
        {
            foreach (var (key, instance) in services)
            {
                ValidateService(key, instance);
                if (!HasService(key))
                {
                    InitService(key, instance);
                }
            }
        }
        finally
        {
            _failedServiceTypes.UnionWith(services.Keys.Where(key => !HasService(key)));
        }

        if (_firstRun)
        {
            IsBooted = true;
            _firstRun = false;
        }

        var callbackResult = loadPostCallback?.Invoke() ?? true;
        var areAllServicesRunning = callbackResult && services.Keys.All(HasService);
        Logger.Info("Loading services " + (areAllServicesRunning ? "completed successfully!" : "failed!"));
        RunServiceAsyncCallbacks();
        return callbackResult;
    }

    public T GetService<T>() => (T)GetService(typeof(T));

    public IService GetService(Type? serviceType)
    {
        if (serviceType != null && _serviceDict.TryGetValue(serviceType, out var service))
        {
            return service.GetOriginalService();
        }

        var error = VXExceptionHelper.CreateException(
            VXCoreErrors.ServiceNotInitializedOrNotFound, serviceType, [serviceType?.FullName ?? "UNKNOWN"]);
        Logger.Error(error.Message);
        throw error;
    }

    /// <summary>
    /// Calls the callback immediately if the service is running, or after the group of services that includes it has been loaded.
    /// </summary>
    public void GetServiceAsync<T>(Action<T> serviceCallback)
    {
        if (IsServiceStarted(typeof(T)))
        {
            serviceCallback(GetService<T>());
            return;
        }

        GetOrAddCallbacks(_serviceLoadActionDict, typeof(T)).Add(service => serviceCallback((T)service));
    }

    /// <summary>Adds a callback that receives the service before it starts. Its dependencies are not set yet.</summary>
    public void ConfigureAsync<T>(Action<T> callback)
    {
        ArgumentNullException.ThrowIfNull(callback);
        if (HasService<T>())
        {
            Logger.Error($"Service '{typeof(T).FullName}' is already started. Cannot configure after booting.");
            return;
        }

        GetOrAddCallbacks(_configureActionDict, typeof(T)).Add(service => callback((T)service));
        Logger.Debug($"Service '{typeof(T).FullName}' configure callback has been added.");
    }

    public bool HasService<T>() => HasService(typeof(T));

    public bool HasService(Type? serviceType) => serviceType != null && _serviceDict.ContainsKey(serviceType);

    public bool IsServiceStarted(Type? serviceType) => GetServiceStatus(serviceType) == ServiceStatus.Started;

    public ServiceStatus GetServiceStatus(Type? serviceType)
    {
        if (serviceType == null || !_serviceDict.TryGetValue(serviceType, out var service))
        {
            return ServiceStatus.NotStarted;
        }

        return service.GetAbstractService().Status;
    }

    public void Destroy()
    {
        foreach (var service in _serviceDict.Values.ToArray())
        {
            service.Destroy();
        }

        _serviceDict.Clear();
        _availableServices.Clear();
        _failedServiceTypes.Clear();
        IsBooted = false;
    }

    private static List<Action<IService>> GetOrAddCallbacks(Dictionary<Type, List<Action<IService>>> callbacksByType, Type key)
    {
        if (!callbacksByType.TryGetValue(key, out var callbacks))
        {
            callbacks = [];
            callbacksByType.Add(key, callbacks);
        }

        return callbacks;
    }

    private static void ValidateService(Type declaredType, IService instance)
    {
        if (!typeof(IService).IsAssignableFrom(declaredType) || !declaredType.IsInstanceOfType(instance))
        {
            throw VXExceptionHelper.CreateException(
                VXCoreErrors.ServiceDeclarationError, "Invalid interface declared for Service, {0} ({1})", [instance, instance?.GetType()]);
        }

        if (instance is not AbstractService)
        {
            throw VXExceptionHelper.CreateException(
                VXCoreErrors.ServiceDeclarationError, "Service '{0}' is not extending from AbstractService", [instance.GetType()]);
        }
    }

    /// <summary>
    /// Adds a group of services to the available ones. Throws without adding any of them if a type has already been loaded.
    /// </summary>
    private void AddAvailableServices(Dictionary<Type, IService> services)
    {
        foreach (var key in services.Keys)
        {
            if (_availableServices.ContainsKey(key) && !_failedServiceTypes.Contains(key))
            {
                throw new ArgumentException($"A service for '{key.FullName}' has been loaded already.", nameof(services));
            }
        }

        foreach (var (key, instance) in services)
        {
            _availableServices[key] = instance;
            _failedServiceTypes.Remove(key);
        }
    }

    /// <summary>Starts a service after the services that it depends on.</summary>
    private void InitService(Type key, IService instance)
    {
        RunConfigure(key, instance);
        _wipServices.Add(key);
        try
        {
            foreach (var field in instance.GetType().GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic))
            {
                foreach (var attribute in field.GetCustomAttributes<ServiceDependencyAttribute>())
                {
                    InjectDependency(instance, field, attribute.Dependency);
                }
            }

            BootService(key, instance);
        }
        finally
        {
            _wipServices.Remove(key);
        }
    }

    private void InjectDependency(IService owner, FieldInfo field, Type dependency)
    {
        if (_wipServices.Contains(dependency))
        {
            throw VXExceptionHelper.CreateException(
                VXCoreErrors.ServiceCircularDependencyError, "Circular dependency found between {0} and {1}", [owner, dependency]);
        }

        if (!HasService(dependency))
        {
            if (!_availableServices.TryGetValue(dependency, out var dependencyInstance))
            {
                throw VXExceptionHelper.CreateException(
                    VXCoreErrors.ServiceDependencyNotInitializedOrNotFound, owner.GetType(), [dependency.FullName]);
            }

            InitService(dependency, dependencyInstance);
        }

        var service = GetService(dependency);
        field.SetValue(owner, service);
        Logger.Info($"Injecting service \"{service.GetType().FullName}\" as dependency to \"{owner.GetType().FullName}\"");
    }

    private bool BootService(Type key, IService service)
    {
        if (HasService(key))
        {
            return false;
        }

        try
        {
            var decorator = new ServiceDecorator(service);
            decorator.Awake();
            Logger.Info("Service '{0}' is awake!", key.FullName);
            decorator.Start();
            Logger.Info("Service '{0}' is started!", key.FullName);
            _serviceDict.Add(key, decorator);
            _failedServiceTypes.Remove(key);
            return true;
        }
        catch (Exception e)
        {
            Logger.Error("Unable to initialize service {0}", service.GetType(), e);
            _failedServiceTypes.Add(key);
            return false;
        }
    }

    private void RunConfigure(Type key, IService instance)
    {
        if (!_configureActionDict.TryGetValue(key, out var callbacks))
        {
            return;
        }

        foreach (var callback in callbacks.ToArray())
        {
            try
            {
                callback(instance);
            }
            catch (Exception e)
            {
                Logger.Error($"An exception occurred while configuring the Service Service '{key.FullName}' with message: {e.Message}", e);
            }
        }

        callbacks.Clear();
        Logger.Debug($"Service '{key.FullName}' configure callbacks has been executed.");
    }

    /// <summary>Calls the callbacks that were waiting for services which have now started.</summary>
    private void RunServiceAsyncCallbacks()
    {
        foreach (var (key, callbacks) in _serviceLoadActionDict.ToArray())
        {
            if (callbacks.Count == 0 || !IsServiceStarted(key))
            {
                continue;
            }

            var pendingCallbacks = callbacks.ToArray();
            callbacks.Clear();
            foreach (var callback in pendingCallbacks)
            {
                try
                {
                    callback(GetService(key));
                }
                catch (Exception e)
                {
                    Logger.Error("Executing a callback for non-loaded yet services throws an exception: {0}", e);
                }
            }
        }
    }
}
