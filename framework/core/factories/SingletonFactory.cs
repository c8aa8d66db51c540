namespace Vrelworks.Framework.Core.Factory;

/// <summary>Stores the objects that an initializer provides. Each object defines its own key.</summary>
public class SingletonFactory(IFactoryInitializer<ISingletonInstance> initializer) : AbstractFactory<string, ISingletonInstance>
{
    public override void Init(bool preventValueOverride = false)
    {
        base.Init(preventValueOverride);
        initializer.GetAllData().ForEach(instance => Add(instance.GetSingletonKey(), instance));
    }
}
