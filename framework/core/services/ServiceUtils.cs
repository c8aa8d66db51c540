using System.Reflection;
using System.Runtime.CompilerServices;
using Vrelworks.Framework.Core.Exceptions;
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Core.Services.Utils;

/// <summary>Loads missing services, checks for required services, and waits for services that have not started yet.</summary>
public static class ServiceUtils
{
    /// <summary>Returns the service that is registered for <typeparamref name="TKey"/>. If there is none, starts a new one first.</summary>
    public static TKey LoadDependency<TKey, TValue>()
        where TKey : IService
        where TValue : TKey, new() => LoadDependency<TKey, TValue>(Create<TValue>());

    public static TKey LoadDependency<TKey, TValue>(TValue serviceInstance)
        where TKey : IService
        where TValue : TKey
    {
        if (!ServiceLocator.Instance.HasService<TKey>())
        {
            ServiceLocator.Instance.LoadServices(new Dictionary<Type, IService> { [typeof(TKey)] = serviceInstance });
        }

        return ServiceLocator.Instance.GetService<TKey>();
    }

    /// <summary>Loads those services that are not running yet, so that a failed startup can be resumed.</summary>
    public static void LoadMissingServices(params ReadOnlySpan<(Type Key, Func<IService> Create)> services)
    {
        var missingServices = new Dictionary<Type, IService>();
        foreach (var (key, create) in services)
        {
            if (!ServiceLocator.Instance.HasService(key))
            {
                missingServices.Add(key, create());
            }
        }

        ServiceLocator.Instance.LoadServices(missingServices);
    }

    /// <summary>Throws if no service is registered for <typeparamref name="TKey"/>.</summary>
    public static void CheckPreloadedDependency<TKey>([CallerFilePath] string? callerFilePath = null)
    {
        if (!ServiceLocator.Instance.HasService<TKey>())
        {
            throw CreateMissingDependencyException<TKey>(callerFilePath);
        }
    }

    /// <summary>Throws if the service is null, or if no service is registered for <typeparamref name="TKey"/>.</summary>
    public static void CheckPreloadedDependency<TKey>(TKey? serviceValue, [CallerFilePath] string? callerFilePath = null)
    {
        if (serviceValue == null)
        {
            throw CreateMissingDependencyException<TKey>(callerFilePath);
        }

        CheckPreloadedDependency<TKey>(callerFilePath);
    }

    /// <summary>Calls the callback with the service as soon as it has started, or immediately if it is already running.</summary>
    public static void WhenReady<TKey>(Action<TKey>? callback)
    {
        if (ServiceLocator.Instance.HasService<TKey>())
        {
            callback?.Invoke(ServiceLocator.Instance.GetService<TKey>());
            return;
        }

        ServiceLocator.Instance.GetServiceAsync<TKey>(service => callback?.Invoke(service));
    }

    private static Exception CreateMissingDependencyException<TKey>(string? callerFilePath) => VXExceptionHelper.CreateException(
        VXCoreErrors.ServiceDependencyNotInitializedOrNotFound,
        callerFilePath == null ? nameof(ServiceUtils) : Path.GetFileNameWithoutExtension(callerFilePath),
        [typeof(TKey).FullName]);

    /// <summary>Creates an instance. Unlike <c>new T()</c>, this does not wrap exceptions from the constructor.</summary>
    private static T Create<T>()
        where T : new()
    {
        const BindingFlags Flags = BindingFlags.Instance | BindingFlags.Public | BindingFlags.DoNotWrapExceptions;
        return (T)Activator.CreateInstance(typeof(T), Flags, binder: null, args: null, culture: null)!;
    }
}
