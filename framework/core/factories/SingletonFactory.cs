namespace Vrelworks.Framework.Core.Factory;

/// <summary>Holds what its initializer supplies, each object under the key that it names itself.</summary>
public class SingletonFactory(IFactoryInitializer<ISingletonInstance> initializer) : AbstractFactory<string, ISingletonInstance>
{
    public override void Init(bool preventValueOverride = false)
    {
        base.Init(preventValueOverride);
        initializer.GetAllData().ForEach(instance => Add(instance.GetSingletonKey(), instance));
    }
}
