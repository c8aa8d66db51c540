namespace Vrelworks.Framework.Core.Factory;

/// <summary>Stores objects by key. Must be initialized before use.</summary>
public interface IFactory
{
    void Init(bool preventValueOverride = false);

    bool Destroy();

    bool IsInitialized();
}

/// <summary>Provides the initial objects of a factory.</summary>
public interface IFactoryInitializer<T>
{
    void Init();

    List<T> GetAllData();
}

/// <summary>An object that defines the key under which a factory stores it.</summary>
public interface ISingletonInstance
{
    string GetSingletonKey();
}
