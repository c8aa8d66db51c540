namespace Vrelworks.Framework.Core.Services.Base;

/// <summary>What every studio service does in its life.</summary>
public interface IService
{
    void Awake();

    void Start();

    void Destroy();
}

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

/// <summary>An optional check at the end of a batch of services; its answer is the batch's result.</summary>
public delegate bool ConfigurationFunction();

/// <summary>Marks a field that receives another service, by the key under which that is registered, before its owner wakes.</summary>
[AttributeUsage(AttributeTargets.Field, AllowMultiple = true)]
public sealed class ServiceDependencyAttribute(Type dependency) : Attribute
{
    public Type Dependency => dependency;
}
