namespace Vrelworks.Framework.Core.Factory;

/// <summary>Something that keeps objects from its initialisation on.</summary>
public interface IFactory
{
    void Init(bool preventValueOverride = false);

    bool Destroy();

    bool IsInitialized();
}

/// <summary>Supplies what a factory holds from the start.</summary>
public interface IFactoryInitializer<T>
{
    void Init();

    List<T> GetAllData();
}

/// <summary>An object that names the key under which it is kept.</summary>
public interface ISingletonInstance
{
    string GetSingletonKey();
}
