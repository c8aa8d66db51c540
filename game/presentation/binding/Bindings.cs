using Nexo;
using Vrelworks.DataBinding.NexoComponents;

namespace Vrelworks.Orchado;

/// <summary>
/// Binds UI elements to the values that they display. A value is identified by its path in a
/// <see cref="Vrelworks.DataBinding.Core.Context">Context</see>, such as "player.gold". Within list items and below
/// <see cref="RelativeTo"/>, paths are relative.
/// </summary>
/// <example>
/// <code>
/// Ui.Scroll("products").Grid(3, 280).List("storage.popup.list.content", () => Ui.Column().Children(
///     Ui.BoundImage("sprite").Size(160, 160),
///     Ui.BoundText("name", Styles.Body)))
/// </code>
/// </example>
public static class Bindings
{
    extension(Ui)
    {
        /// <summary>Builds a label that displays the value at a context path.</summary>
        public static UiBuilder BoundText(string path, TextStyle style) => Ui.Text("", style).Named(path).BindText(path);

        /// <summary>Builds an image that displays the sprite at a context path. The image needs an explicit size.</summary>
        public static UiBuilder BoundImage(string path) => Ui.Image("").Named(path).BindImage(path);
    }

    extension(UiBuilder element)
    {
        /// <summary>Displays the value at a context path as the text of a label or button.</summary>
        /// <param name="format">A format string with {0} for the value, or null for the value alone.</param>
        public UiBuilder BindText(string path, string? format = null) =>
            element.Bind<Label>(format == null ? new TextBinding { path = path } : new TextMeshBinding { path = path, format = format });

        public UiBuilder BindImage(string path) => element.Bind<Image>(new ImageBinding { path = path });

        /// <summary>Sets the colour of a label or image to the value at a context path.</summary>
        public UiBuilder BindColor(string path) => element.Object.Get<Label>() != null
            ? element.With(new TextColorBinding { path = path })
            : element.Bind<Image>(new ImageColorBinding { path = path });

        /// <summary>Sets the material of an image to the value at a context path, for example to display the image in greyscale.</summary>
        public UiBuilder BindMaterial(string path) => element.Bind<Image>(new ImageMaterialBinding { path = path });

        /// <summary>Displays the value at a context path as the fill level of a progress bar.</summary>
        /// <param name="path">The path of a value from 0 to 1.</param>
        /// <param name="animationSeconds">The duration of the animation, or 0 for an immediate change.</param>
        public UiBuilder BindFillAmount(string path, float animationSeconds = 0) => element.Bind<Image>(
            animationSeconds > 0
                ? new ImageFillBinding { path = path, fillAnimationLength = animationSeconds }
                : new ProgressBinding { path = path });

        public UiBuilder BindSize(string path) => element.With(new RectFrameSizeBinding { path = path });

        public UiBuilder BindPosition(string path) => element.With(
            element.Object.Get<ScrollRectSnapBack>() == null
                ? new AnchoredPositionBinding { path = path }
                : new ScrollRectSnapBackPositionBinding { path = path });

        public UiBuilder BindScale(string path) => element.With(new ScaleBinding { path = path });

        /// <summary>Runs the <see cref="Action"/> at a context path each time the element is clicked.</summary>
        public UiBuilder BindClick(string path) => element.With<Button>().With(new ButtonListenerBinding { path = path });

        /// <summary>Enables the button while the value at a context path is true.</summary>
        public UiBuilder BindClickable(string path) => element.With<Button>().With(new ButtonInteractiveBinding { path = path });

        /// <summary>Shows the element while the value at a context path is true.</summary>
        public UiBuilder ShownIf(string path) => element.With(new GameObjectToggleBinding { path = path });

        /// <summary>Shows the element while the value at a context path is false.</summary>
        public UiBuilder HiddenIf(string path) => element.With(new GameObjectToggleBinding { path = path, invert = true });

        /// <summary>Shows the element while the value at a context path equals one of the given strings.</summary>
        public UiBuilder ShownForValues(string path, params ReadOnlySpan<string> values)
        {
            // The default state applies to all other values, except null and an empty string, which change nothing.
            var binding = new StateBinding { path = path, defaultState = new State { disabledState = [element] } };
            foreach (var value in values)
            {
                binding.states.Add(new State { stateId = value, enabledState = [element] });
            }

            return element.With(binding);
        }

        /// <summary>
        /// Displays a list. The value at the context path contains the paths of the items. An item can be clicked if its root is a button.
        /// </summary>
        public UiBuilder List(string path, Func<UiBuilder> createItem, Action<ListItemButton>? onClick = null)
        {
            var binding = new ListComponentBinding { path = path, prefab = () => EnsureItemBinding(createItem()) };
            binding.OnItemClickEvent += onClick;
            return element.With(binding);
        }

        /// <summary>Makes all paths of this element and its children relative to the given path.</summary>
        public UiBuilder RelativeTo(string path) => element.With(new ListItemComponentBinding { path = path });

        /// <summary>Gives the element an ID, so that lessons can point to it. The ID must consist of letters only.</summary>
        public UiBuilder AsTutorialTarget(string id) => element.With<TutorialReferenceBinding>(
            binding => binding.references.Add(new TutorialReference { ID = id, sceneObject = element }));

        /// <summary>Adds a binding to the object whose component displays the value: this element or one of its children.</summary>
        private UiBuilder Bind<TComponent>(ComponentBinding binding)
            where TComponent : Component
        {
            element.StoreIn(out TComponent component);
            component.Object.Add(binding);
            return element;
        }
    }

    /// <summary>Adds the binding that every list item needs, unless the item already has one. Buttons become clickable items.</summary>
    private static UiBuilder EnsureItemBinding(UiBuilder item)
    {
        if (item.Object.Get<ListItemComponentBinding>() != null)
        {
            return item;
        }

        var isButton = item.Object.Get<Button>() != null;
        return item.With(isButton ? new ListItemButton() : new ListItemComponentBinding());
    }
}
