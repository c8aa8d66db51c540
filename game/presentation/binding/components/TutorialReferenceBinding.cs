using Nexo;
using Vrelworks.DataBinding.Core;

namespace Vrelworks.DataBinding.NexoComponents;

/// <summary>Registers UI objects by ID, so that lessons can point to them.</summary>
public sealed class TutorialReferenceBinding : ComponentBinding, IValueSource
{
    public List<TutorialReference> references = [];

    private bool _isRegistered;

    public void ProvideValues(Context context)
    {
        _isRegistered = true;
        foreach (var reference in references)
        {
            context.SetValue($"tutorialref.{reference.ID}", reference.sceneObject);
            EngineConsole.Log($"Tutorial SceneObject reference registered: {reference.ID}");
        }
    }

    /// <summary>
    /// Registers the referenced UI objects immediately if the context already exists, for example in a list item. Otherwise, the context
    /// registers them when it is created.
    /// </summary>
    protected override void OnCreated()
    {
        base.OnCreated();
        if (!_isRegistered && context != null)
        {
            ProvideValues(context);
        }
    }
}
