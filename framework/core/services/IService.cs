namespace Vrelworks.Framework.Core.Services.Base;

/// <summary>A service that the <see cref="ServiceLocator"/> starts and provides.</summary>
public interface IService
{
    void Awake();

    void Start();

    void Destroy();
}

/// <summary>The current stage in the life cycle of a service.</summary>
public enum ServiceStatus
{
    NotStarted = 0,
    Awaking = 1,
    Awake = 2,
    Starting = 3,
    Started = 4,
    Destroying = 5,
    Destroyed = 6,
}

/// <summary>Called after a group of services has been loaded. The returned value becomes the result of loading the group.</summary>
public delegate bool ConfigurationFunction();

/// <summary>
/// Marks a field that depends on another service. The field is set to the service of the given type before its owner awakes.
/// </summary>
[AttributeUsage(AttributeTargets.Field, AllowMultiple = true)]
public sealed class ServiceDependencyAttribute(Type dependency) : Attribute
{
    public Type Dependency => dependency;
}
