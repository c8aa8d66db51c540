using System.Reflection;
using System.Runtime.CompilerServices;
using Vrelworks.Framework.Core.Exceptions;
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Core.Services.Utils;

/// <summary>Shorthands over the service locator.</summary>
public static class ServiceUtils
{
    /// <summary>Loads a new service under the key unless one is registered, and returns the registered one.</summary>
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

    /// <summary>Loads those of a batch that do not run yet, so that a start can be taken up again.</summary>
    public static void LoadMissing(params ReadOnlySpan<(Type Key, Func<IService> Create)> services)
    {
        var batch = new Dictionary<Type, IService>();
        foreach (var (key, create) in services)
        {
            if (!ServiceLocator.Instance.HasService(key))
            {
                batch.Add(key, create());
            }
        }

        ServiceLocator.Instance.LoadServices(batch);
    }

    /// <summary>Throws unless a service is registered under the key.</summary>
    public static void CheckPreloadedDependency<TKey>([CallerFilePath] string? callerFilePath = null)
    {
        if (!ServiceLocator.Instance.HasService<TKey>())
        {
            throw VXExceptionHelper.CreateException(
                VXCoreErrors.ServiceDependencyNotInitializedOrNotFound,
                callerFilePath == null ? nameof(ServiceUtils) : Path.GetFileNameWithoutExtension(callerFilePath),
                [typeof(TKey).FullName]);
        }
    }

    public static void CheckPreloadedDependency<TKey>(TKey? serviceValue, [CallerFilePath] string? callerFilePath = null)
    {
        if (serviceValue == null)
        {
            throw VXExceptionHelper.CreateException(
                VXCoreErrors.ServiceDependencyNotInitializedOrNotFound,
                callerFilePath == null ? nameof(ServiceUtils) : Path.GetFileNameWithoutExtension(callerFilePath),
                [typeof(TKey).FullName]);
        }

        CheckPreloadedDependency<TKey>(callerFilePath);
    }

    /// <summary>Calls back with the service now, or once it has started.</summary>
    public static void WhenReady<TKey>(Action<TKey>? callback)
    {
        if (ServiceLocator.Instance.HasService<TKey>())
        {
            callback?.Invoke(ServiceLocator.Instance.GetService<TKey>());
            return;
        }

        ServiceLocator.Instance.GetServiceAsync<TKey>(service => callback?.Invoke(service));
    }

    /// <summary>A plain "new" of a type that only the caller knows would wrap what the constructor throws.</summary>
    private static T Create<T>()
        where T : new() => (T)Activator.CreateInstance(
        typeof(T), BindingFlags.Instance | BindingFlags.Public | BindingFlags.DoNotWrapExceptions, binder: null, args: null, culture: null)!;
}
